varying lowp vec4 fp_Color;

void main() {
    gl_FragColor = alphaTested(fp_Color);
}
