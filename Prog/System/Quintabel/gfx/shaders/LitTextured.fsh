// Stored materials depend on the order and the types of these.
uniform sampler2D diffuseTexture;
uniform vec4 diffuseColor;
uniform vec4 animColor;
uniform float addAmbient;

varying vec2 fp_uv;
varying vec3 fp_Light;

void main() {
    vec4 surface = alphaTested(texture2D(diffuseTexture, fp_uv) * diffuseColor);
    vec3 lit = min(surface.rgb * (fp_Light + addAmbient), 1.0);
    gl_FragColor = vec4(mix(lit, animColor.rgb, animColor.a), surface.a);
}
