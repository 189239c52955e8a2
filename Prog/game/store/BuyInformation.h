#pragma once

#include "platform/base/ArrayListT.h"
#include "platform/base/DateTime.h"

// What the platform store's answers hold.

/// One item for sale.
struct BuyItemInformation {
    using String = Tizen::Base::String;

    String GetFormattedPrice(bool withCurrencyUnit) const;

    /// The reserved texts don't count.
    bool operator==(BuyItemInformation const& other) const;

    String itemId;
    String itemGroupId;
    String itemName;
    String currencyUnit;
    /// Whether the unit is written before the number.
    bool unitPrecedes = true;
    /// Whether the price has two decimals.
    bool hasPenny = true;
    double itemPrice = -1;
    String itemDownloadUrl;
    String itemImageUrl;
    String itemDescription;
    String reserved1;
    String reserved2;
};

/// An item that the user has bought.
struct BuyPurchasedItemInformation : BuyItemInformation {
    bool operator==(BuyPurchasedItemInformation const&) const = default;

    String paymentId;
    Tizen::Base::DateTime purchaseDate;
};

/// Issued when a purchase begins; the game's server verifies the purchase with it.
struct BuyTicketInformation {
    using String = Tizen::Base::String;

    bool operator==(BuyTicketInformation const&) const = default;

    String itemId;
    String ticketPurchaseId;
    String ticketVerifyUrl;
    String ticketParam1;
    String ticketParam2;
    String ticketParam3;
};

/// The items that the store numbers `startNumber` to `endNumber`, out of `totalCount`.
template <class T>
struct BuyItemList : Tizen::Base::Collection::ArrayListT<T> {
    int startNumber = -1;
    int endNumber = -1;
    int totalCount = -1;
};
