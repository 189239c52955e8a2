// Darkens the pixels that the stencil test lets through.
uniform vec4 ShadowColor;

void main() {
    gl_FragColor = ShadowColor;
}
