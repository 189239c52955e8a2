// The rectangle is in clip space already.
attribute vec3 Position;

void main() {
    gl_Position = toDevice(vec4(Position, 1.0));
}
