// Stands before every fragment stage.
#define FRAGMENT_STAGE 1

// Medium precision cannot address the texels of a large texture.
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif

// Negative while the material's alpha test is off.
uniform float u_alphaThreshold;

vec4 alphaTested(vec4 color) {
    if (color.a < u_alphaThreshold) {
        discard;
    }
    return color;
}
