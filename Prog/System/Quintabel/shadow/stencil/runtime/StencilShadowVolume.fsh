// A volume is drawn for the stencil buffer's sake. Its colour leaves the picture alone under blending.
void main() {
    gl_FragColor = vec4(0.0);
}
