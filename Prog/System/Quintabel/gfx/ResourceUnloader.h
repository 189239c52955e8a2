#pragma once

#include "cstl/ExclusiveBidirectionalList.h"

namespace gfx {

class ResourceUnloader;

/// Something that gives up its GL objects while the application is in the background. It registers itself
/// with the `ResourceUnloader`, and must leave again before it dies.
class IUnloadableResource
    : public cstl::ExclusiveBidirectionalList<IUnloadableResource, ResourceUnloader>::Item {
public:
    /// Both run on the UI thread. Anything but 0 ends the unloader's pass.
    virtual int unload() = 0;
    virtual int reload() = 0;

protected:
    IUnloadableResource() = default;
    ~IUnloadableResource() = default;
};

/// The process-wide list of unloadable resources. It needs no start-up, and any thread may add and remove.
class ResourceUnloader {
public:
    static void addResource(IUnloadableResource* resource);
    /// Does nothing for one that isn't listed. May be called during a pass, for any resource.
    static void removeResource(IUnloadableResource* resource);

    /// Both visit the resources in the order in which they were added, and do nothing when repeated.
    static void unloadAll();
    static void reloadAll();
    static bool isUnloaded();
};

} // namespace gfx
