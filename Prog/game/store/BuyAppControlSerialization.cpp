/*
 * Turns the flat text map of a store's answer into typed records. A `Reader` looks up each field
 * under a prefix and a name, and keeps the first failure; `commit` then hands over the finished
 * record or returns that failure. Lists number their items in the prefix, so the price of item 2
 * stands under "2_itemPrice", while a ticket and the list's own range have no prefix. Item lists
 * are all or nothing, but countries are taken one by one.
 */
#include "game/store/BuyAppControlSerialization.h"

#include "platform/base/Numbers.h"

#include <set>

namespace BuyAppControlSerialization::Helpers {
namespace {

using Tizen::IsFailed;
using Tizen::Base::DateTime;
using Tizen::Base::Integer;
namespace Result = Tizen::Result;

// A missing key gives `KeyNotFound`, while a text that is there but can't be read gives the
// parser's own code, so callers can tell the two apart.
template <class Parser, class T>
result parseValue(IMap const& map, String const& key, T& value) {
    String const* const text = map.GetValue(key);
    return text ? Parser::Parse(*text, value) : Result::KeyNotFound;
}

/// Reads a row of keys, and remembers the first failure.
class Reader {
public:
    explicit Reader(IMap const& map, String const& prefix = {}) : _map(map), _prefix(prefix) {}

    template <class T>
    void required(char const* name, T& value) {
        // After a failure the later fields are skipped, so the status names the first one that
        // failed and isn't overwritten by a later success.
        if (!IsFailed(_status)) {
            _status = _read(_prefix + name, value);
        }
    }

    // The result is dropped on purpose: a missing key leaves the value as it was and doesn't fail
    // the record.
    void optional(char const* name, String& value) { _read(_prefix + name, value); }

    result status() const { return _status; }

    /// Hands the record over unless something has failed.
    template <class T>
    result commit(T& record, T& destination) const {
        // The record is moved from, so it shouldn't be used after a successful commit. On failure
        // the destination isn't touched.
        if (!IsFailed(_status)) {
            destination = std::move(record);
        }
        return _status;
    }

private:
    result _read(String const& key, String& value) const { return StringFromHashMap(_map, key, value); }
    result _read(String const& key, bool& value) const { return BoolFromHashMap(_map, key, value); }
    result _read(String const& key, int& value) const { return IntegerFromHashMap(_map, key, value); }
    result _read(String const& key, double& value) const { return DoubleFromHashMap(_map, key, value); }
    result _read(String const& key, DateTime& value) const { return parseValue<DateTime>(_map, key, value); }

    IMap const& _map;
    String _prefix;
    result _status = Result::Success;
};

// Reads the range first, then each item from `_startNumber` to `_endNumber`, both included: 1 and
// 3 read the prefixes "1", "2" and "3". The first item that fails ends the whole read, and
// `destination` keeps its old content. If the range says 5 but only two items are there, the
// missing "3_itemId" gives `KeyNotFound`.
template <class T>
result readList(IMap const& map, BuyItemList<T>& destination,
                result (*readItem)(IMap const&, T&, String const&)) {
    BuyItemList<T> list;
    Reader reader(map);
    reader.required("_startNumber", list.startNumber);
    reader.required("_endNumber", list.endNumber);
    reader.required("_totalCount", list.totalCount);
    if (IsFailed(reader.status())) {
        return reader.status();
    }
    // Only negative numbers are refused. A start beyond the end, such as 1 and 0, passes and gives
    // an empty list, and `_totalCount` isn't compared with the range.
    if (list.startNumber < 0 || list.endNumber < 0 || list.totalCount < 0) {
        return Result::InvalidArgument;
    }
    // Wide, because the range may end at the largest integer.
    for (int64_t number = list.startNumber; number <= list.endNumber; ++number) {
        T item;
        if (result const code = readItem(map, item, Integer::ToString(static_cast<int>(number)));
            IsFailed(code)) {
            return code;
        }
        list.Add(std::move(item));
    }
    return reader.commit(list, destination);
}

/// The numbers that stand before `name` in the map's keys.
std::set<int> numbersBefore(IMap const& map, String const& name) {
    std::set<int> numbers;
    for (String const& key : map.GetKeys()) {
        int number = 0;
        // For "12_countryName" the part before the name is "12", which gives 12. Keys whose front
        // part isn't a number are passed over, and the set yields the numbers in ascending order,
        // each once.
        if (key.EndsWith(name) &&
            !IsFailed(Integer::Parse(key.SubString(0, key.GetLength() - name.GetLength()), number))) {
            numbers.insert(number);
        }
    }
    return numbers;
}

} // namespace

// A key with an empty text counts as found and gives `Success`; `value` changes only when the key
// is there.
result StringFromHashMap(IMap const& map, String const& key, String& value) {
    String const* const text = map.GetValue(key);
    if (!text) {
        return Result::KeyNotFound;
    }
    value = *text;
    return Result::Success;
}

result BoolFromHashMap(IMap const& map, String const& key, bool& value) {
    String text;
    result const code = StringFromHashMap(map, key, text);
    if (!IsFailed(code)) {
        // Only "1" is true. Any other text, even "true", is read as false without an error.
        value = text == "1";
    }
    return code;
}

result IntegerFromHashMap(IMap const& map, String const& key, int& value) {
    return parseValue<Integer>(map, key, value);
}

result DoubleFromHashMap(IMap const& map, String const& key, double& value) {
    return parseValue<Tizen::Base::Double>(map, key, value);
}

result ItemInformationFromHashMap(IMap const& map, BuyItemInformation& item, String const& prefix) {
    // Read into a fresh record, so optional fields that the map lacks get their defaults instead
    // of keeping what `item` held before.
    BuyItemInformation read;
    Reader reader(map, prefix);
    reader.required("_itemId", read.itemId);
    reader.required("_itemGroupId", read.itemGroupId);
    reader.required("_itemName", read.itemName);
    reader.required("_currencyUnit", read.currencyUnit);
    reader.required("_unitPrecedes", read.unitPrecedes);
    reader.required("_hasPenny", read.hasPenny);
    reader.required("_itemPrice", read.itemPrice);
    reader.required("_itemDownloadUrl", read.itemDownloadUrl);
    reader.optional("_itemImageUrl", read.itemImageUrl);
    reader.optional("_itemDescription", read.itemDescription);
    reader.optional("_reserved1", read.reserved1);
    reader.optional("_reserved2", read.reserved2);
    return reader.commit(read, item);
}

result PurchasedItemInformationFromHashMap(IMap const& map, BuyPurchasedItemInformation& item,
                                           String const& prefix) {
    // Fills the fields shared with a plain item directly in `item`. If a purchase field fails
    // afterwards, those stay changed; `readList` passes a local item and drops it in that case.
    if (result const code = ItemInformationFromHashMap(map, item, prefix); IsFailed(code)) {
        return code;
    }
    // Starts from a copy of `item`, so that the commit below keeps the shared fields that were
    // just read.
    BuyPurchasedItemInformation read = item;
    Reader reader(map, prefix);
    reader.required("_paymentId", read.paymentId);
    reader.required("_purchaseDate", read.purchaseDate);
    return reader.commit(read, item);
}

result TicketInformationFromHashMap(IMap const& map, BuyTicketInformation& ticket) {
    BuyTicketInformation read;
    Reader reader(map);
    reader.required("_itemId", read.itemId);
    reader.required("_ticketPurchaseId", read.ticketPurchaseId);
    reader.required("_ticketVerifyUrl", read.ticketVerifyUrl);
    reader.required("_ticketParam1", read.ticketParam1);
    reader.required("_ticketParam2", read.ticketParam2);
    reader.required("_ticketParam3", read.ticketParam3);
    return reader.commit(read, ticket);
}

result ItemInformationListFromHashMap(IMap const& map, BuyItemList<BuyItemInformation>& list) {
    return readList(map, list, ItemInformationFromHashMap);
}

result PurchasedItemInformationListFromHashMap(IMap const& map,
                                               BuyItemList<BuyPurchasedItemInformation>& list) {
    return readList(map, list, PurchasedItemInformationFromHashMap);
}

// Adds each country's name with its `_mcc` code to `countries`, without clearing what is already
// there. A missing or unreadable range fails before anything is added.
result CountriesFromHashMap(IMap const& map, Tizen::Base::Collection::HashMap& countries) {
    int first = 0;
    int last = 0;
    Reader range(map);
    range.required("_startNumber", first);
    range.required("_endNumber", last);
    if (IsFailed(range.status())) {
        return range.status();
    }
    // By the entries present, since the range may be any size.
    for (int const number : numbersBefore(map, "_countryName")) {
        String name;
        String code;
        Reader country(map, Integer::ToString(number));
        country.required("_countryName", name);
        country.required("_mcc", code);
        // An entry outside the range or without a code is skipped, and the result is still
        // `Success`. With a range of 1 to 2, "3_countryName" is left out.
        if (number >= first && number <= last && !IsFailed(country.status())) {
            countries.Add(name, code);
        }
    }
    return Result::Success;
}

} // namespace BuyAppControlSerialization::Helpers
