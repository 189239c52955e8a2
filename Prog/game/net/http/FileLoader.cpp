/*
 * Turns each download into a self-owned event that goes through the send queue and posts its
 * result to the scripts. The event and the posted call share one counted record, which holds the
 * request, the callback and the failure flag, so the result outlives the event. The callback is
 * only carried along here and never called, because the event may end on the queue's worker.
 */
#include "game/net/http/FileLoader.h"

#include "game/cache/Cache.h"
#include "game/net/PostToScripts.h"
#include "game/net/http/AsyncSendQueue.h"
#include "ovs/Log.h"

namespace net::http {
namespace {

constexpr char const* logChannel = "net::http::FileLoader";

/// It belongs to itself from `start` until the download's end.
class DownloadEvent : public AsyncRequestEvent {
public:
    DownloadEvent(Endpoint file, luax::Object const& callback)
        : _result(new proto::LuaAsyncArg(std::make_unique<AsyncRequest>(std::move(file), cstl::Bytes()),
                                         callback)) {}

    // Needs an object made with `new`. It may be deleted before `submit` returns, at once if the
    // request is refused, so nothing may use it afterwards.
    void start() {
        _result->request->passOthers();
        AsyncSendQueue::submit(*_result->request, *this);
    }

protected:
    cstl::RefPtr<proto::LuaAsyncArg> const _result;

private:
    virtual void _finish(bool failed) = 0;

    // Forgets the request even after a failure, which is what limits a download to one attempt.
    // `_finish` must post the result before the object goes.
    Next onDone(bool failed) final {
        _finish(failed);
        delete this;
        return Next::Forget;
    }
    // Posts nothing, so the callback is not called for an abandoned download.
    void onAbandoned() final { delete this; }
};

class LoadedEvent final : public DownloadEvent {
public:
    using DownloadEvent::DownloadEvent;

private:
    void _finish(bool failed) override {
        _result->failed = failed;
        postToScripts(&LuaEventHandler::asyncRpcFuncNonRpcResult, _result);
    }
};

class LoadAndSaveEvent final : public DownloadEvent {
public:
    // A null name has already made the endpoint invalid by way of `below`, so that request is
    // refused and nothing is saved.
    LoadAndSaveEvent(Endpoint file, luax::Object const& callback, char const* fileName, uint32_t expectedSize)
        : DownloadEvent(std::move(file), callback),
          _fileName(fileName ? fileName : ""),
          _expectedSize(expectedSize) {}

private:
    void _finish(bool failed) override {
        // Writes the file on the thread that ends the request, before the result is posted. A
        // failed request skips the saving.
        _result->failed = failed || !_save(_result->request->body());
        postToScripts(&LuaEventHandler::asyncRpcFuncNoBuffer, _result);
    }

    bool _save(cstl::Bytes contents) const {
        // Checked before the write: with 1000 bytes expected and 998 received, nothing is written
        // to the cache.
        if (_expectedSize != 0 && contents.size() != _expectedSize) {
            OVS_LOG_ERROR(logChannel) << "Loaded size for file " << _fileName << " " << contents.size()
                                      << " != expectedSize " << _expectedSize;
            return false;
        }
        if (!cache::writeFile(_fileName.c_str(), contents.data(), contents.size())) {
            OVS_LOG_ERROR(logChannel) << "Error while trying to save file " << _fileName << " to disk";
            return false;
        }
        return true;
    }

    std::string const _fileName;
    uint32_t const _expectedSize;
};

} // namespace

void FileLoader::loadAsync(char const* fileName, luax::Object const& callback) {
    (new LoadedEvent(_endpoint.below(fileName), callback))->start();
}

void FileLoader::loadAndSaveAsync(char const* fileName, luax::Object const& callback, uint32_t expectedSize) {
    (new LoadAndSaveEvent(_endpoint.below(fileName), callback, fileName, expectedSize))->start();
}

} // namespace net::http
