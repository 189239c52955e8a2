// Stretches a closed mesh into its shadow volume: the vertices that face away from the light are pushed off.
attribute vec3 Position;
attribute vec3 Normal;

uniform mat4 u_worldViewProjection;
// In the mesh's own space: where a point light is, or the direction in which any other shines.
uniform vec3 Light;
uniform float ExtrusionDistance;

void main() {
#ifdef POINT_LIGHT
    vec3 ray = normalize(Position - Light);
#else
    vec3 ray = normalize(Light);
#endif
    float push = dot(Normal, ray) > 0.0 ? ExtrusionDistance : 0.0;
    gl_Position = toDevice(u_worldViewProjection * vec4(Position + ray * push, 1.0));
}
