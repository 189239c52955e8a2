// For a rectangle that is in clip space already, such as the polygon renderer's screen rectangle.
attribute vec3 Position;
attribute vec2 Texcoord0;

varying vec2 fp_uv;

void main() {
    fp_uv = Texcoord0;
    gl_Position = toDevice(vec4(Position, 1.0));
}
