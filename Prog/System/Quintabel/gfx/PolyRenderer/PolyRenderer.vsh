attribute vec3 Position;
attribute vec4 Color;
attribute vec2 Texcoord0;

uniform mat4 Transform;

varying lowp vec4 fp_Color;
varying vec2 fp_uv;

void main() {
    fp_Color = Color.bgra;
    fp_uv = Texcoord0;
    gl_PointSize = 1.0;
    gl_Position = toDevice(Transform * vec4(Position, 1.0));
}
