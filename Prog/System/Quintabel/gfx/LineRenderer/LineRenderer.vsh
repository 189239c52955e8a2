attribute vec3 Position;
attribute vec4 Color;

uniform mat4 Transform;

varying lowp vec4 fp_Color;

void main() {
    fp_Color = Color.bgra;
    gl_Position = toDevice(Transform * vec4(Position, 1.0));
}
