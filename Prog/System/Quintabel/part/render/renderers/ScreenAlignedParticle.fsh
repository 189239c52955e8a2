uniform sampler2D ParticleTexture;

varying lowp vec4 fp_Color;
varying vec2 fp_uv;

void main() {
    gl_FragColor = alphaTested(texture2D(ParticleTexture, fp_uv) * fp_Color);
}
