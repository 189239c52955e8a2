// In pixels from the top left corner, and the depth.
attribute vec3 Position;
attribute vec2 Texcoord0;
// The colour's multipliers and addends, in the fixed point of FastHUDRenderer.cpp.
attribute vec4 Texcoord1;
attribute vec4 Texcoord2;

uniform vec2 ViewportSize;

varying vec2 fp_uv;
varying mediump vec4 fp_Multipliers;
#ifdef ADDENDS
varying mediump vec4 fp_Addends;
#endif

const float fixedPointOne = 1020.0;

void main() {
    fp_uv = Texcoord0;
    fp_Multipliers = Texcoord1 / fixedPointOne;
#ifdef ADDENDS
    fp_Addends = Texcoord2 / fixedPointOne;
#endif
    vec2 fraction = Position.xy / ViewportSize;
    gl_Position = toDevice(vec4(2.0 * fraction.x - 1.0, 1.0 - 2.0 * fraction.y, Position.z, 1.0));
}
