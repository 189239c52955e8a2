// Diffuse lighting for each vertex, in view space.
#define MAX_LIGHTS 8

attribute vec3 Position;
attribute vec3 Normal;
attribute vec2 Texcoord0;

uniform mat4 u_worldViewProjection;
uniform mat4 u_worldView;
uniform mat3 u_normalMatrix;
uniform vec3 u_ambient;
uniform int u_lightCount;
// A position with w = 1, or the direction towards the light with w = 0.
uniform vec4 u_lightPlaces[MAX_LIGHTS];
// The inverse of the range is in w.
uniform vec4 u_lightColors[MAX_LIGHTS];

varying vec2 fp_uv;
varying vec3 fp_Light;

// A vector of length 0 stays so.
vec3 direction(vec3 v) {
    return v / max(length(v), 1e-12);
}

void main() {
    vec3 position = (u_worldView * vec4(Position, 1.0)).xyz;
    vec3 normal = direction(u_normalMatrix * Normal);

    fp_Light = u_ambient;
    for (int i = 0; i < MAX_LIGHTS; ++i) {
        if (i < u_lightCount) {
            vec3 toLight = u_lightPlaces[i].xyz - position * u_lightPlaces[i].w;
            float reach = max(1.0 - length(toLight) * u_lightColors[i].w, 0.0);
            fp_Light += u_lightColors[i].rgb * reach * max(dot(normal, direction(toLight)), 0.0);
        }
    }
    fp_uv = Texcoord0;
    gl_Position = toDevice(u_worldViewProjection * vec4(Position, 1.0));
}
