#pragma once

#include "game/store/BuyInformation.h"
#include "platform/base/HashMap.h"

/// The codes that reach a `BuyListener` beside the store's own failures.
namespace BuyResult {

inline constexpr int success = 0;
/// The store sent no code, or one that it doesn't define.
inline constexpr int unknown = -1;
/// The answer can't be read, or the purchase can't go on.
inline constexpr int failure = 9000;
inline constexpr int unreadableItemList = 9201;

} // namespace BuyResult

/// Receives the store's answers, on the UI thread. The arguments last only for the call. An answer that names
/// no transaction comes with -1.
class BuyListener {
public:
    virtual ~BuyListener() = default;

    virtual void OnItemInformationListReceived(int /*transactionId*/, int /*code*/,
                                               BuyItemList<BuyItemInformation> const&) {}
    virtual void OnPurchasedItemInformationListReceived(int /*transactionId*/, int /*code*/,
                                                        BuyItemList<BuyPurchasedItemInformation> const&) {}
    virtual void OnPurchaseItemInitialized(int /*transactionId*/, int /*code*/, BuyTicketInformation const&) {
    }
    virtual void OnPurchaseItemFinished(int /*transactionId*/, int /*code*/,
                                        BuyPurchasedItemInformation const&) {}
    /// The map has the mobile country codes by their countries' names.
    virtual void OnCountryListReceived(int /*transactionId*/, int /*code*/,
                                       Tizen::Base::Collection::IMap const&) {}
};
