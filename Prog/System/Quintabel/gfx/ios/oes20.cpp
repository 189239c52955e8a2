#include "gfx/ios/oes20.h"

#include "gfx/geo/ios/VertexBufferObject.h"
#include "thread/CriticalSection.h"

#include <GLES2/gl2.h>

#include <atomic>
#include <bit>
#include <string>
#include <utility>

namespace gfx::ios::oes20 {
namespace {

constinit thread::CriticalSection glLock;
constinit thread_local int lockDepth = 0;
constinit thread_local Context threadContext = Context::Drawing;

/// The mask of the attribute arrays that the latest vertex object has enabled.
constinit PerContext<uint32_t> enabledAttributes;
constinit std::atomic<uint32_t> drawCalls = 0;

GLenum toGl(Topology topology) {
    constexpr GLenum modes[] = {GL_TRIANGLES, GL_TRIANGLE_STRIP, GL_TRIANGLE_FAN,
                                GL_POINTS,    GL_LINES,          GL_LINE_STRIP};
    return modes[static_cast<int>(topology)];
}

} // namespace

Context currentContext() {
    return threadContext;
}

void setCurrentContext(Context context) {
    threadContext = context;
}

Lock::Lock() {
    glLock.lock();
    ++lockDepth;
}

Lock::~Lock() {
    // The drawing context finishes its work with every frame, but nothing else would make this one do so.
    if (--lockDepth == 0 && threadContext == Context::Upload) {
        glFinish();
    }
    glLock.unlock();
}

void setVertexObject(geo::ios::VertexBufferObject const* object) {
    Lock const lock;
    uint32_t enabled = 0;
    if (object) {
        enabled = object->bind();
    } else {
        glBindBuffer(GL_ARRAY_BUFFER, 0);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    }
    for (uint32_t stale = std::exchange(*enabledAttributes, enabled) & ~enabled; stale != 0;
         stale &= stale - 1) {
        glDisableVertexAttribArray(std::countr_zero(stale));
    }
}

void drawVertices(Topology topology, uint32_t count) {
    Lock const lock;
    glDrawArrays(toGl(topology), 0, static_cast<GLsizei>(count));
    ++drawCalls;
}

void drawIndexed(uint32_t firstIndex, uint32_t indexCount) {
    Lock const lock;
    auto const* const offset = reinterpret_cast<void const*>(firstIndex * sizeof(uint16_t));
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indexCount), GL_UNSIGNED_SHORT, offset);
    ++drawCalls;
}

uint32_t drawCallCount() {
    return drawCalls;
}

bool hasExtension(char const* name) {
    auto const* const names = reinterpret_cast<char const*>(glGetString(GL_EXTENSIONS));
    // The blanks keep a name from matching the beginning of a longer one.
    return names && (' ' + std::string(names) + ' ').find(' ' + std::string(name) + ' ') != std::string::npos;
}

} // namespace gfx::ios::oes20
