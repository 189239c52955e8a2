uniform sampler2D Texture;

varying lowp vec4 fp_Color;
varying vec2 fp_uv;

void main() {
    gl_FragColor = alphaTested(texture2D(Texture, fp_uv) * fp_Color);
}
