/*
 * Visits the registered resources to unload or reload them, and remembers which of the two was
 * asked for last. One lock guards the list, the flag and the cursor of the running pass. It stays
 * held during the callbacks, which may remove resources, so it must allow nesting.
 */
#include "gfx/ResourceUnloader.h"

#include "thread/CriticalSection.h"

#include <utility>

namespace gfx {
namespace {

using ResourceList = cstl::ExclusiveBidirectionalList<IUnloadableResource, ResourceUnloader>;

constinit thread::CriticalSection listLock;
constinit ResourceList resources;
/// The resource that the running pass visits next.
constinit IUnloadableResource* upcoming = nullptr;
constinit bool unloaded = false;

void runPass(bool toUnloaded, int (IUnloadableResource::*operation)()) {
    thread::ScopedLock const guard(listLock);
    // Set before the visits, so a pass that a resource cuts short isn't resumed by repeating the
    // call.
    if (std::exchange(unloaded, toUnloaded) == toUnloaded) {
        return;
    }
    upcoming = resources.first();
    while (IUnloadableResource* const resource = upcoming) {
        // Read ahead, since the operation may remove its own resource.
        upcoming = ResourceList::next(*resource);
        if ((resource->*operation)() != 0) {
            upcoming = nullptr;
        }
    }
}

} // namespace

void ResourceUnloader::addResource(IUnloadableResource* resource) {
    thread::ScopedLock const guard(listLock);
    if (!resources.contains(*resource)) {
        resources.push_back(*resource);
    }
}

void ResourceUnloader::removeResource(IUnloadableResource* resource) {
    thread::ScopedLock const guard(listLock);
    IUnloadableResource* const following = resources.erase(*resource);
    // If A removes B during its visit, the cursor moves from B to C.
    if (resource == upcoming) {
        upcoming = following;
    }
}

void ResourceUnloader::unloadAll() {
    runPass(true, &IUnloadableResource::unload);
}

void ResourceUnloader::reloadAll() {
    runPass(false, &IUnloadableResource::reload);
}

bool ResourceUnloader::isUnloaded() {
    thread::ScopedLock const guard(listLock);
    return unloaded;
}

} // namespace gfx
