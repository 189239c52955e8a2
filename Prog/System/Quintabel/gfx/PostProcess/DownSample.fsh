// The mean of a box of ACROSS by DOWN texels.
uniform sampler2D Source;
// Of the source, in texture coordinates.
uniform vec2 TexelSize;

varying vec2 fp_uv;

void main() {
    vec2 firstTexel = fp_uv - 0.5 * vec2(ACROSS - 1, DOWN - 1) * TexelSize;
    vec4 sum = vec4(0.0);
    for (int y = 0; y < DOWN; ++y) {
        for (int x = 0; x < ACROSS; ++x) {
            sum += texture2D(Source, firstTexel + vec2(x, y) * TexelSize);
        }
    }
    gl_FragColor = sum / float(ACROSS * DOWN);
}
