/*
 * Passes requests from the main thread through a locked queue to a worker, which fetches the
 * pictures and posts them back for the upload. The queue, the worker and the posted callback share
 * a request. Its texture pointer, which the worker never touches, says whether the result is still
 * wanted.
 */
#include "game/avatar/IconLoader.h"

#include <algorithm>

namespace avatar {
namespace {

constexpr uint32_t stackBytes = 128 * 1024;

} // namespace

IconLoader::IconLoader(std::shared_ptr<FixedSizeImageProvider> provider)
    : ThreadObject(thread::Priority::current(), thread::StackSize(stackBytes)),
      _provider(std::move(provider)) {
    gfx::ResourceUnloader::addResource(this);
}

IconLoader::~IconLoader() {
    // The flag goes up before the post, or the woken worker could find it unset and wait again.
    _isStopping = true;
    _wakeUp.post();
    wait();
    // Pictures already posted can outlive the loader, and a null texture makes their callbacks do
    // nothing.
    for (auto const& entry : _latest) {
        if (std::shared_ptr<Request> const request = entry.second.lock()) {
            request->texture = nullptr;
        }
    }
    gfx::ResourceUnloader::removeResource(this);
}

void IconLoader::request(gfx::tex::Texture* texture, char const* name) {
    thread::ScopedLock const lock(_queueLock);
    std::weak_ptr<Request>& latest = _latest[texture];
    if (std::shared_ptr<Request> const earlier = latest.lock()) {
        // A repeated name is dropped while its request waits, but is queued anew once the worker
        // has taken that. A null texture here is a destroyed one whose address a new texture now
        // has.
        bool const isWaiting = std::ranges::find(_queue, earlier) != _queue.end();
        if (isWaiting && earlier->texture && earlier->name == name) {
            return;
        }
        earlier->texture = nullptr;
        _queue.remove(earlier);
    }
    latest = _queue.emplace_back(new Request{texture, name});
    _wakeUp.post();
}

int IconLoader::unload() {
    thread::ScopedLock const lock(_queueLock);
    // The queue holds the last reference to a waiting request, so its entry in `_latest` expires
    // and the same name can be requested again.
    _queue.clear();
    return 0;
}

void IconLoader::run() {
    while (!_isStopping) {
        std::shared_ptr<Request> const request = _takeOldest();
        if (!request) {
            _wakeUp.wait();
        } else if (FetchedPicture picture{_provider, request->name.c_str()}) {
            std::move(picture).postToMainThread(
                [request](FetchedPicture& arrived) { _updateTexture(*request, arrived); });
        }
    }
}

std::shared_ptr<IconLoader::Request> IconLoader::_takeOldest() {
    thread::ScopedLock const lock(_queueLock);
    if (_queue.empty()) {
        return nullptr;
    }
    std::shared_ptr<Request> oldest = std::move(_queue.front());
    _queue.pop_front();
    return oldest;
}

void IconLoader::_updateTexture(Request const& request, FetchedPicture& picture) {
    if (request.texture) {
        picture.uploadTo(request.texture.get(), 0, 0);
    }
}

} // namespace avatar
