// The corners arrive projected, on a 16-bit grid that spans -16 to 16 in device coordinates.
attribute highp vec3 Position;
attribute mediump vec2 Texcoord0;
attribute lowp vec4 Color;

varying lowp vec4 fp_Color;
varying vec2 fp_uv;

void main() {
    fp_Color = Color;
    fp_uv = Texcoord0;
    gl_Position = toDevice(vec4(-16.0 + 32.0 * Position.xy, Position.z, 1.0));
}
