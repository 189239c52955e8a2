/*
 * Formats an item's price and compares items through one list of fields.
 */
#include "game/store/BuyInformation.h"

#include <tuple>

namespace {

constexpr int maxPriceLength = 255;

// A field missing here is ignored by `==`, also between purchased items, whose defaulted
// comparison uses it for their base.
auto comparedFields(BuyItemInformation const& item) {
    return std::tie(item.itemId, item.itemGroupId, item.itemName, item.currencyUnit, item.unitPrecedes,
                    item.hasPenny, item.itemPrice, item.itemDownloadUrl, item.itemImageUrl,
                    item.itemDescription);
}

} // namespace

Tizen::Base::String BuyItemInformation::GetFormattedPrice(bool withCurrencyUnit) const {
    // Without pennies the price is rounded: 2.7 gives "3", and with them "2.70".
    String const number = String::Format(maxPriceLength, hasPenny ? "%.2f" : "%.0f", itemPrice);
    if (!withCurrencyUnit) {
        return number;
    }
    return unitPrecedes ? currencyUnit + number : number + currencyUnit;
}

bool BuyItemInformation::operator==(BuyItemInformation const& other) const {
    return comparedFields(*this) == comparedFields(other);
}
