#pragma once

#include "platform/base/HashMap.h"

#include <functional>
#include <memory>

namespace Tizen::App {

enum class AppControlResult { Succeeded, Failed };

/// Receives the answers to application controls, on the UI thread. Answers to a destroyed listener are
/// dropped.
class IAppControlResponseListener {
public:
    virtual ~IAppControlResponseListener() = default;

    /// `extraData` may be null, and lives only during the call.
    virtual void OnAppControlCompleteResponseReceived(Base::String const& appId,
                                                      Base::String const& operationId,
                                                      AppControlResult appControlResult,
                                                      Base::Collection::IMap const* extraData) = 0;

private:
    friend class AppControl;
    std::shared_ptr<IAppControlResponseListener*> _self =
        std::make_shared<IAppControlResponseListener*>(this);
};

/// One operation of another application.
class AppControl {
public:
    /// Sends an answer, which reaches the listener on a later turn of the event loop. May be kept, and called
    /// any number of times from any thread.
    using Reply = std::function<void(Base::Collection::HashMap const& answer)>;
    /// The other application. It is called inside `Start`.
    using Provider = std::function<void(Base::String const& operationId,
                                        Base::Collection::HashMap const& request, Reply const& reply)>;

    AppControl(Base::String providerId, Base::String operationId, Provider provider);

    /// Copies `extraData`. Every argument may be null, and this object may be destroyed before the answer
    /// comes.
    result Start(Base::String const* uri, Base::String const* mimeType,
                 Base::Collection::IMap const* extraData, IAppControlResponseListener* listener);

private:
    Base::String _providerId;
    Base::String _operationId;
    Provider _provider;
};

/// Knows the other applications. A desktop has none, so only what a test installs can be found. UI thread
/// only.
class AppManager {
public:
    /// Null when no such provider is installed.
    static std::unique_ptr<AppControl> FindAppControlN(Base::String const& providerId,
                                                       Base::String const& operationId);

    /// A null `provider` uninstalls.
    static void InstallProvider(Base::String const& providerId, AppControl::Provider provider);
};

} // namespace Tizen::App
