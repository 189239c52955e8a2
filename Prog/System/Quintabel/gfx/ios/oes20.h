#pragma once

#include <cstdint>

namespace gfx::geo::ios {
class VertexBufferObject;
}

/// What all GL code shares: the lock, the choice of context, and the draw calls.
///
/// There are two contexts, with common textures, buffers and programs. The UI thread normally has the drawing
/// one. While the render thread has that, the UI thread has the upload context, on which it can do everything
/// but reach the screen.
namespace gfx::ios::oes20 {

/// The name of a GL object; 0 for none.
using Name = uint32_t;

enum class Context { Drawing, Upload };

/// The context that the calling thread works with. The device sets it.
Context currentContext();
void setCurrentContext(Context context);

/// State that each context has for itself, and that therefore needs no lock.
template <class T>
class PerContext {
public:
    T& operator*() { return _values[static_cast<int>(currentContext())]; }
    T const& operator*() const { return _values[static_cast<int>(currentContext())]; }
    T* operator->() { return &**this; }
    T const* operator->() const { return &**this; }

private:
    T _values[2] = {};
};

/// Holds the recursive GL lock for a scope; but for the log's, take no other lock inside. What was done under
/// it is visible to the other context afterwards.
class [[nodiscard]] Lock {
public:
    Lock();
    ~Lock();
    Lock(Lock const&) = delete;
    Lock& operator=(Lock const&) = delete;
};

enum class Topology { Triangles, TriangleStrip, TriangleFan, Points, Lines, LineStrip };

/// Makes the draw calls that follow read from `object`; null unbinds. Set it before every draw: nothing is
/// remembered of the object itself.
void setVertexObject(geo::ios::VertexBufferObject const* object);

void drawVertices(Topology topology, uint32_t count);
/// Draws triangles from the vertex object's 16-bit indices.
void drawIndexed(uint32_t firstIndex, uint32_t indexCount);

/// The draw calls made so far, on both contexts.
uint32_t drawCallCount();

bool hasExtension(char const* name);

} // namespace gfx::ios::oes20
