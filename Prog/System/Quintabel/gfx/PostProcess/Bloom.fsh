// Adds to a picture what a blurred copy of it has above a threshold.
uniform sampler2D Source;
uniform sampler2D Blurred;
uniform float Threshold;
uniform float Intensity;

varying vec2 fp_uv;

void main() {
    vec4 scene = texture2D(Source, fp_uv);
    vec3 glow = max(texture2D(Blurred, fp_uv).rgb - Threshold, 0.0);
    gl_FragColor = vec4(scene.rgb + glow * Intensity, scene.a);
}
