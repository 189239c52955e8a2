// Stands before every vertex stage.
#define VERTEX_STAGE 1

// -1 on a render target, which is drawn upside down so that its texture has the top row first.
uniform float u_flipY;

// Our clip space has its depths from 0 to w, and GL's from -w to w.
vec4 toDevice(vec4 clip) {
    return vec4(clip.x, clip.y * u_flipY, 2.0 * clip.z - clip.w, clip.w);
}
