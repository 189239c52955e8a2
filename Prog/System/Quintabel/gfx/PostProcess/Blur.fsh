// One direction of a Gaussian blur, over RADIUS steps to either side.
uniform sampler2D Source;
// From one sample to the next, in texture coordinates.
uniform vec2 Step;

varying vec2 fp_uv;

const float sigma = 0.5 * float(RADIUS) + 0.25;

void main() {
    vec4 sum = vec4(0.0);
    float total = 0.0;
    for (int i = -RADIUS; i <= RADIUS; ++i) {
        float weight = exp(-float(i * i) / (2.0 * sigma * sigma));
        sum += texture2D(Source, fp_uv + Step * float(i)) * weight;
        total += weight;
    }
    gl_FragColor = sum / total;
}
