#pragma once

#include "cstl/WeakHandle.h"
#include "game/avatar/FetchedPicture.h"
#include "gfx/ResourceUnloader.h"
#include "thread/CountedCondition.h"
#include "thread/ThreadObject.h"

#include <list>
#include <map>
#include <string>

namespace avatar {

/// Fills textures with named pictures without holding up the frame: its thread, which the owner starts,
/// fetches them oldest request first, and the callback executor uploads them. For the main thread.
class IconLoader final : public thread::ThreadObject, public gfx::IUnloadableResource {
public:
    explicit IconLoader(std::shared_ptr<FixedSizeImageProvider> provider);
    /// Waits for a fetch that is under way. No picture is uploaded afterwards.
    ~IconLoader() override;

    /// Replaces the texture's earlier request. The texture has the provider's size, and may be destroyed at
    /// any time. Without such a picture it stays as it is.
    void request(gfx::tex::Texture* texture, char const* name);

    /// Drops the requests that wait.
    int unload() override;
    int reload() override { return 0; }

private:
    struct Request {
        /// Null once the request is void. The worker leaves it alone.
        cstl::WeakPtr<gfx::tex::Texture> texture;
        std::string const name;
    };

    void run() override;
    /// Null when none waits.
    std::shared_ptr<Request> _takeOldest();
    static void _updateTexture(Request const& request, FetchedPicture& picture);

    std::shared_ptr<FixedSizeImageProvider> const _provider;
    /// Each texture's latest request, for as long as it is on its way.
    std::map<gfx::tex::Texture const*, std::weak_ptr<Request>> _latest;

    thread::CriticalSection _queueLock;
    std::list<std::shared_ptr<Request>> _queue;
    thread::CountedCondition _wakeUp;
    std::atomic<bool> _isStopping = false;
};

} // namespace avatar
