#include "platform/graphics/GlSurface.h"

#include "platform/base/Log.h"
#include "platform/host/Deadline.h"
#include "platform/host/Environment.h"
#include "platform/host/Screen.h"

#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2.h>

#include <cstdlib>
#include <malloc.h>
#include <thread>
#include <utility>
#include <vector>

namespace platform {

using Tizen::Graphics::Dimension;

namespace {

constexpr auto framePeriod = std::chrono::nanoseconds(std::chrono::seconds(1)) / 60;

#ifdef __SANITIZE_THREAD__
/// Mesa's software renderer hands work to its threads through atomics that ThreadSanitizer can't see, and so
/// seems to race with itself. Without those threads nothing has to be suppressed.
[[gnu::constructor]] void rasteriseOnTheCallingThread() {
    setenv("LP_NUM_THREADS", "0", 1);
}
#endif

/// Software GL takes and frees megabytes in each frame. The C library would return them to the system every
/// time, and the page faults would then cost ten times as much as the drawing.
void keepFreedMemory() {
    constexpr int megabyte = 1 << 20;
    mallopt(M_MMAP_THRESHOLD, 16 * megabyte);
    mallopt(M_TRIM_THRESHOLD, 64 * megabyte);
}

/// Stays initialised until the process ends: terminating it would pull the ground from under other surfaces.
EGLDisplay openDisplay() {
    EGLDisplay display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr)) {
        return display;
    }
    display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    return eglInitialize(display, nullptr, nullptr) ? display : EGL_NO_DISPLAY;
}

EGLConfig chooseConfig(EGLDisplay display) {
    // clang-format off
    constexpr EGLint attributes[] = {
        EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT,
        EGL_RED_SIZE, 8, EGL_GREEN_SIZE, 8, EGL_BLUE_SIZE, 8, EGL_ALPHA_SIZE, 8,
        EGL_DEPTH_SIZE, 24, EGL_STENCIL_SIZE, 8, EGL_NONE};
    // clang-format on
    EGLConfig config = nullptr;
    EGLint count = 0;
    return eglChooseConfig(display, attributes, &config, 1, &count) && count == 1 ? config : nullptr;
}

EGLSurface createSurface(EGLDisplay display, EGLConfig config, Dimension size) {
    EGLint const attributes[] = {EGL_WIDTH, size.width, EGL_HEIGHT, size.height, EGL_NONE};
    return eglCreatePbufferSurface(display, config, attributes);
}

EGLContext createContext(EGLDisplay display, EGLConfig config, EGLContext sharedWith) {
    constexpr EGLint attributes[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    return eglCreateContext(display, config, sharedWith, attributes);
}

} // namespace

struct GlSurface::State {
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLConfig config = nullptr;
    EGLSurface surface = EGL_NO_SURFACE;
    EGLContext context = EGL_NO_CONTEXT;
    EGLSurface uploadSurface = EGL_NO_SURFACE;
    EGLContext uploadContext = EGL_NO_CONTEXT;
    bool isPaced = !environment::isUnpaced();
    Clock::time_point nextPresent;
    std::vector<std::uint32_t> pixels;
};

std::unique_ptr<GlSurface> GlSurface::create() {
    return create(environment::screenSize());
}

std::unique_ptr<GlSurface> GlSurface::create(Dimension size) {
    keepFreedMemory();
    std::unique_ptr<GlSurface> surface(new GlSurface(size));
    if (!surface->_createContexts() || !surface->makeCurrent()) {
        log(logTag, "cannot get an OpenGL ES 2 surface of %dx%d from EGL: %s", size.width, size.height,
            lastErrorName());
        return nullptr;
    }
    // EGL may grant a size that it can't draw to.
    GLint longestSide = 0;
    glGetIntegerv(GL_MAX_RENDERBUFFER_SIZE, &longestSide);
    if (size.width > longestSide || size.height > longestSide) {
        log(logTag, "a surface of %dx%d is too large: a side can have %d pixels", size.width, size.height,
            longestSide);
        return nullptr;
    }
    return surface;
}

GlSurface::GlSurface(Dimension size) : _size(size), _state(std::make_unique<State>()) {}

GlSurface::~GlSurface() {
    State const& state = *_state;
    if (state.display == EGL_NO_DISPLAY) {
        return;
    }
    if (EGLContext current = eglGetCurrentContext();
        current == state.context || current == state.uploadContext) {
        releaseCurrent();
    }
    eglDestroyContext(state.display, state.uploadContext);
    eglDestroyContext(state.display, state.context);
    eglDestroySurface(state.display, state.uploadSurface);
    eglDestroySurface(state.display, state.surface);
}

bool GlSurface::makeCurrent() {
    State& state = *_state;
    EGLContext const previous = eglGetCurrentContext();
    if (!eglMakeCurrent(state.display, state.surface, state.surface, state.context)) {
        return false;
    }
    // Mesa's software renderer crashes when a program is deleted that another context has drawn with, as all
    // are on the way to the background. So the second context doesn't outlast its use.
    if (previous != EGL_NO_CONTEXT && previous == state.uploadContext) {
        eglDestroyContext(state.display, std::exchange(state.uploadContext, EGL_NO_CONTEXT));
    }
    return true;
}

bool GlSurface::makeUploadContextCurrent() {
    State& state = *_state;
    if (state.uploadContext == EGL_NO_CONTEXT) {
        state.uploadContext = createContext(state.display, state.config, state.context);
    }
    return eglMakeCurrent(state.display, state.uploadSurface, state.uploadSurface, state.uploadContext);
}

void GlSurface::releaseCurrent() {
    eglMakeCurrent(_state->display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglReleaseThread();
}

char const* GlSurface::lastErrorName() {
    static constexpr char const* names[] = {
        "EGL_SUCCESS",       "EGL_NOT_INITIALIZED", "EGL_BAD_ACCESS",        "EGL_BAD_ALLOC",
        "EGL_BAD_ATTRIBUTE", "EGL_BAD_CONFIG",      "EGL_BAD_CONTEXT",       "EGL_BAD_CURRENT_SURFACE",
        "EGL_BAD_DISPLAY",   "EGL_BAD_MATCH",       "EGL_BAD_NATIVE_PIXMAP", "EGL_BAD_NATIVE_WINDOW",
        "EGL_BAD_PARAMETER", "EGL_BAD_SURFACE",     "EGL_CONTEXT_LOST"};
    auto const index = static_cast<size_t>(eglGetError() - EGL_SUCCESS);
    return index < std::size(names) ? names[index] : "unknown EGL error";
}

void GlSurface::present() {
    if (Screen::instance().isWatched()) {
        _copyToScreen();
    } else {
        glFinish();
    }
    if (_state->isPaced) {
        _pace();
    }
}

bool GlSurface::_createContexts() {
    State& state = *_state;
    state.display = openDisplay();
    state.config = state.display != EGL_NO_DISPLAY ? chooseConfig(state.display) : nullptr;
    return state.config && (state.surface = createSurface(state.display, state.config, _size)) &&
           (state.uploadSurface = createSurface(state.display, state.config, {1, 1})) &&
           (state.context = createContext(state.display, state.config, EGL_NO_CONTEXT));
}

void GlSurface::_copyToScreen() {
    GLint framebuffer = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    _state->pixels.resize(static_cast<size_t>(_size.width) * _size.height);
    glReadPixels(0, 0, _size.width, _size.height, GL_RGBA, GL_UNSIGNED_BYTE, _state->pixels.data());
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    Screen::instance().swapGlPicture(_state->pixels, _size);
}

void GlSurface::_pace() {
    // After a slow frame the rhythm starts anew instead of hurrying to catch up.
    _state->nextPresent = std::max(_state->nextPresent + framePeriod, Clock::now());
    std::this_thread::sleep_until(_state->nextPresent);
}

} // namespace platform
