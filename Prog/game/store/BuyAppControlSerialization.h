#pragma once

#include "game/store/BuyInformation.h"
#include "platform/base/HashMap.h"

/// Reads the store's answers, which are maps of texts. Each function answers its first failure, `KeyNotFound`
/// for a missing key, and then leaves its result as it was.
namespace BuyAppControlSerialization::Helpers {

using Tizen::Base::String;
using Tizen::Base::Collection::IMap;

result StringFromHashMap(IMap const& map, String const& key, String& value);
/// Only "1" is true.
result BoolFromHashMap(IMap const& map, String const& key, bool& value);
result IntegerFromHashMap(IMap const& map, String const& key, int& value);
result DoubleFromHashMap(IMap const& map, String const& key, double& value);

/// `prefix` stands before each key.
result ItemInformationFromHashMap(IMap const& map, BuyItemInformation& item, String const& prefix);
/// The item's part is kept when only the payment can't be read.
result PurchasedItemInformationFromHashMap(IMap const& map, BuyPurchasedItemInformation& item,
                                           String const& prefix);
result TicketInformationFromHashMap(IMap const& map, BuyTicketInformation& ticket);

/// Each item's keys have its number for their prefix.
result ItemInformationListFromHashMap(IMap const& map, BuyItemList<BuyItemInformation>& list);
result PurchasedItemInformationListFromHashMap(IMap const& map,
                                               BuyItemList<BuyPurchasedItemInformation>& list);

/// Adds the mobile country codes by their countries' names. Incomplete entries are skipped.
result CountriesFromHashMap(IMap const& map, Tizen::Base::Collection::HashMap& countries);

} // namespace BuyAppControlSerialization::Helpers
