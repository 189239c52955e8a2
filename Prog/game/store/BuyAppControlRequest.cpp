/*
 * Collects the keys of one store request and launches the store's app control with them.
 * `Construct` records the operation, and a non-empty `_operationId` is what marks the request as
 * constructed for `Add` and `Start`. It adds only the mode and the test settings, so `itemGroupId`
 * is left to the caller.
 */
#include "game/store/BuyAppControlRequest.h"

#include "platform/base/Numbers.h"

namespace Result = Tizen::Result;

result BuyAppControlRequest::Construct(String const& operationId, BuyConfiguration const* configuration) {
    if (operationId.IsEmpty()) {
        return Result::InvalidArgument;
    }
    if (_isConstructed()) {
        return Result::InvalidState;
    }
    // Set before the keys below, because `Add` refuses them while the operation is empty.
    _operationId = operationId;
    if (!configuration) {
        return Result::Success;
    }
    if (configuration->mode != 0) {
        Add("_mcc", configuration->mcc);
        Add("_mnc", configuration->mnc);
        Add("_deviceModel", configuration->deviceModel);
    }
    return Add("_mode", configuration->mode);
}

result BuyAppControlRequest::Add(String const& key, String const& value) {
    return _isConstructed() ? _extraData.Add(key, value) : Result::Failure;
}

result BuyAppControlRequest::Add(String const& key, int value) {
    return Add(key, Tizen::Base::Integer::ToString(value));
}

result BuyAppControlRequest::Start(Tizen::App::IAppControlResponseListener& listener) const {
    if (!_isConstructed()) {
        return Result::Failure;
    }
    // The three list operations go to the service provider; a purchase, like any other operation,
    // goes to the client provider.
    bool const isList = _operationId == itemListOperation || _operationId == purchasedListOperation ||
                        _operationId == countryListOperation;
    auto const control =
        Tizen::App::AppManager::FindAppControlN(isList ? serviceProvider : clientProvider, _operationId);
    return control ? control->Start(nullptr, nullptr, &_extraData, &listener) : Result::ObjectNotFound;
}
