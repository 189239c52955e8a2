attribute vec3 Position;
attribute vec2 Texcoord0;
attribute vec4 Color;

uniform mat4 u_worldViewProjection;

varying lowp vec4 fp_Color;
varying vec2 fp_uv;

void main() {
#ifdef VERTEX_COLOR
    fp_Color = Color.bgra;
#else
    fp_Color = vec4(1.0);
#endif
    fp_uv = Texcoord0;
    gl_PointSize = 1.0;
    gl_Position = toDevice(u_worldViewProjection * vec4(Position, 1.0));
}
