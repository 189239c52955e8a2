/*
 * Finds installed providers by id and brings their answers back to a listener. Start calls the
 * provider directly with a copy of the request; each reply then posts a task to the event loop,
 * and that task calls the listener if it still exists.
 */
#include "platform/app/AppControl.h"

#include "platform/host/EventLoop.h"

#include <map>

namespace Tizen::App {

using Base::String;
using Base::Collection::HashMap;

namespace {

// Made on first use, so it doesn't depend on the order in which static objects are initialised.
std::map<std::u16string, AppControl::Provider>& providers() {
    static std::map<std::u16string, AppControl::Provider> installed;
    return installed;
}

} // namespace

AppControl::AppControl(String providerId, String operationId, Provider provider)
    : _providerId(std::move(providerId)),
      _operationId(std::move(operationId)),
      _provider(std::move(provider)) {}

result AppControl::Start(String const*, String const*, Base::Collection::IMap const* extraData,
                         IAppControlResponseListener* listener) {
    // Without a listener this stays empty, so the lock below fails and the answer is dropped.
    std::weak_ptr<IAppControlResponseListener*> receiver;
    if (listener) {
        receiver = listener->_self;
    }
    auto const reply = [receiver, providerId = _providerId,
                        operationId = _operationId](HashMap const& answer) {
        // The task takes its own copy of the answer, since the caller's map may be gone by the
        // time it runs.
        platform::EventLoop::instance().post(nullptr, [=] {
            if (auto const alive = receiver.lock()) {
                (*alive)->OnAppControlCompleteResponseReceived(providerId, operationId,
                                                               AppControlResult::Succeeded, &answer);
            }
        });
    };
    // Null extra data becomes an empty map, so the provider gets a valid request either way.
    _provider(_operationId, extraData ? HashMap(*extraData) : HashMap(), reply);
    return Result::Success;
}

std::unique_ptr<AppControl> AppManager::FindAppControlN(String const& providerId, String const& operationId) {
    auto const provider = providers().find(providerId.GetUnits());
    if (provider == providers().end()) {
        return nullptr;
    }
    // The control gets a copy of the provider, so uninstalling that provider later doesn't affect
    // it.
    return std::make_unique<AppControl>(providerId, operationId, provider->second);
}

void AppManager::InstallProvider(String const& providerId, AppControl::Provider provider) {
    if (provider) {
        providers()[providerId.GetUnits()] = std::move(provider);
    } else {
        providers().erase(providerId.GetUnits());
    }
}

} // namespace Tizen::App
