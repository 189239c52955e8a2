#pragma once

#include "game/store/BuyEngine.h"
#include "tests/support/installation/Installation.h"

/// Stands in for the platform store: it notes the requests, and the test says what it answers.
class ScriptedStore : public support::Installation {
protected:
    using Fields = std::map<std::string, std::string>;

    ScriptedStore();
    ~ScriptedStore() override;

    /// An item's fields, each behind `prefix`; it costs $3.50.
    static Fields item(std::string const& id, std::string const& prefix = {});
    static Fields boughtItem(std::string const& id, std::string const& prefix = {});
    /// Numbered from 1.
    static Fields list(std::vector<std::string> const& ids);
    static Fields ticket(std::string const& purchaseId);

    /// Returns once the answer has been delivered. A negative transaction is left out.
    void answer(std::string const& method, int transaction, int code, Fields fields = {});

    /// As "provider operation key=value...", with the keys in order.
    std::vector<std::string> requests;

private:
    Tizen::App::AppControl::Reply _reply;
};
