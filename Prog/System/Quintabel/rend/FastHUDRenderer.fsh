uniform sampler2D Texture;

varying vec2 fp_uv;
varying mediump vec4 fp_Multipliers;
#ifdef ADDENDS
varying mediump vec4 fp_Addends;
#endif

void main() {
    vec4 color = texture2D(Texture, fp_uv) * fp_Multipliers;
#ifdef ADDENDS
    color += fp_Addends;
#endif
    gl_FragColor = color;
}
