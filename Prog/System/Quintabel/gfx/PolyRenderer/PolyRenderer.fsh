uniform sampler2D polyTexture;

varying lowp vec4 fp_Color;
varying vec2 fp_uv;

void main() {
    gl_FragColor = alphaTested(texture2D(polyTexture, fp_uv) * fp_Color);
}
