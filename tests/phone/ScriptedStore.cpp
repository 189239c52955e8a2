/*
 * Takes the place of both store providers: one handler turns each request into a line of text for
 * the test to compare and keeps its reply function, and answer() sends a made-up result back
 * through it. So a request has to come before the first answer. The static helpers build the
 * fields of such a result.
 */
#include "tests/phone/ScriptedStore.h"

#include "platform/host/EventLoop.h"

#include <set>

using Tizen::App::AppManager;
using Tizen::Base::String;
using Tizen::Base::Collection::HashMap;

ScriptedStore::ScriptedStore() {
    for (std::string const provider :
         {BuyAppControlRequest::serviceProvider, BuyAppControlRequest::clientProvider}) {
        AppManager::InstallProvider(
            provider, [=, this](String const& operation, HashMap const& request, auto const& reply) {
                // A HashMap promises no order; the set sorts the pairs, so the line can be
                // compared as a whole.
                std::set<std::string> pairs;
                for (String const& key : request.GetKeys()) {
                    pairs.insert((key + "=" + *request.GetValue(key)).ToUtf8());
                }
                std::string const path = operation.ToUtf8();
                // Keeps what follows the provider's first dot and the operation's last slash, as
                // in "IapClient purchase".
                std::string line =
                    provider.substr(provider.find('.') + 1) + " " + path.substr(path.rfind('/') + 1);
                for (std::string const& pair : pairs) {
                    line += " " + pair;
                }
                requests.push_back(line);
                // Each request replaces the last reply function, so the transaction number in the
                // map, not the function, says which request is answered.
                _reply = reply;
            });
    }
}

ScriptedStore::~ScriptedStore() {
    // The handlers hold this, so they must be gone before the object is.
    AppManager::InstallProvider(BuyAppControlRequest::serviceProvider, nullptr);
    AppManager::InstallProvider(BuyAppControlRequest::clientProvider, nullptr);
}

ScriptedStore::Fields ScriptedStore::item(std::string const& id, std::string const& prefix) {
    return {{prefix + "_itemId", id},
            {prefix + "_itemGroupId", "100"},
            {prefix + "_itemName", "Big " + id},
            {prefix + "_currencyUnit", "$"},
            {prefix + "_unitPrecedes", "1"},
            {prefix + "_hasPenny", "1"},
            {prefix + "_itemPrice", "3.5"},
            {prefix + "_itemDownloadUrl", ""},
            {prefix + "_itemDescription", "Shiny"}};
}

ScriptedStore::Fields ScriptedStore::boughtItem(std::string const& id, std::string const& prefix) {
    Fields fields = item(id, prefix);
    fields[prefix + "_paymentId"] = "paid-" + id;
    fields[prefix + "_purchaseDate"] = "2014-03-01 12:00:00";
    return fields;
}

ScriptedStore::Fields ScriptedStore::list(std::vector<std::string> const& ids) {
    Fields fields = {
        {"_startNumber", "1"}, {"_endNumber", std::to_string(ids.size())}, {"_totalCount", "20"}};
    for (size_t index = 0; index < ids.size(); ++index) {
        // The prefixes 1, 2 and so on keep the keys apart, as in "2_itemId", so merge() takes over
        // all of them.
        fields.merge(boughtItem(ids[index], std::to_string(index + 1)));
    }
    return fields;
}

ScriptedStore::Fields ScriptedStore::ticket(std::string const& purchaseId) {
    return {{"_itemId", "any"},
            {"_ticketPurchaseId", purchaseId},
            {"_ticketVerifyUrl", "verify"},
            {"_ticketParam1", "a&b"},
            {"_ticketParam2", "2"},
            {"_ticketParam3", "3"}};
}

void ScriptedStore::answer(std::string const& method, int transaction, int code, Fields fields) {
    HashMap map{{"_method", method}, {"_result", std::to_string(code)}};
    if (transaction >= 0) {
        map.Add("_transactionId", std::to_string(transaction));
    }
    for (auto const& [key, value] : fields) {
        map.Add(key, value);
    }
    _reply(map);

    bool isDelivered = false;
    // This task is queued after the reply, so its run shows that the reply was delivered. A failed
    // ASSERT leaves only this function, not the test.
    platform::EventLoop::instance().post(nullptr, [&] { isDelivered = true; });
    ASSERT_TRUE(runUntil([&] { return isDelivered; }));
}
