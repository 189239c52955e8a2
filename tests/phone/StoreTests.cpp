/*
 * Tests buying at three levels, with ScriptedStore giving the answers: Shopping goes through Lua
 * scripts, Purchases uses the purchase manager directly, and StoreClient listens to the engine
 * that talks to the store. A transaction number ties a request to its answer; the manager counts
 * it up from 1, while StoreClient chooses its own. What a script hears comes only with the next
 * network update, which heard() runs; the other two need no update.
 */
#include "game/luabind/LuaBindings.h"
#include "game/monetization/DummyInAppPurchaseManager.h"
#include "game/monetization/ScriptBridge.h"
#include "game/monetization/TizenInAppPurchaseManager.h"
#include "game/net/Manager.h"
#include "ovs/Settings.h"
#include "tests/phone/ScriptedStore.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/lua_host/LuaHost.h"

namespace {

using monetization::InAppPurchaseManager;
using testing::ElementsAre;

constexpr char const* itemList = "OnItemInformationListReceived";
constexpr char const* initialized = "OnPurchaseItemInitialized";
constexpr char const* finished = "OnPurchaseItemFinished";

std::string receipt(std::string const& purchaseId) {
    return "verify?purchaseID=" + purchaseId + "&param1=a&b&param2=2&param3=3";
}

/// A script that has had "gems" described to it, in transaction 1.
class Shopping : public ScriptedStore {
protected:
    Shopping() {
        ovssCreateKeyString(nullptr, monetizationHelper::itemGroupSetting);
        ovssWriteString(nullptr, monetizationHelper::itemGroupSetting, "100");
        EXPECT_TRUE(lua.run(R"(
            local helper, handler = monetizationHelper, net.Manager.instance():getLuaEventHandler()
            heard = ""
            local function note(...) heard = heard .. table.concat({ ... }, " ") .. ";" end
            handler:registerListener("onProductCallback", luax.Object(function(products)
                assert(not products:getProduct(-1) and not products:getProduct(products:getProductsCount()))
                for index = 0, products:getProductsCount() - 1 do
                    kept = products:getProduct(index)
                    note(helper.getProductId(kept), helper.getProductTitle(kept), helper.getProductDescr(kept),
                         helper.getProductPrice(kept), helper.getProductPriceNum(kept),
                         helper.getProductPriceLocale(kept))
                end
            end))
            handler:registerListener("onProductFailedCallback", luax.Object(function() note("no products") end))
            handler:registerListener("onPurchaseCallback", luax.Object(function(id, isBought, receipt)
                note(id, tostring(isBought), receipt)
            end))
            function buy(id) helper.Manager.instance():purchaseProductMarket(luax.Object(id), luax.Object("")) end
            helper.Manager.init()
            helper.Manager.instance():getProductsInfo(luax.Table({ "gems", "unknown", "gems" })))"));
        // The store offers coins and gems, and the script asked for gems twice and for "unknown":
        // only gems are described, and once. This uses up transaction 1, so the first purchase of
        // a test is 2.
        answer(itemList, 1, 0, list({"coins", "gems"}));
        EXPECT_EQ(heard(), "gems Big gems Shiny $3.50 3.5 $;");
    }

    // Runs before the members go, so the manager ends while the network, Lua and the settings
    // still exist.
    ~Shopping() override { monetizationHelper::Manager::destroyInstance(); }

    void buyGems() { ASSERT_TRUE(lua.run("buy('gems')")); }

    /// The events of the next frame.
    std::string heard() {
        // Clears the global after reading it, so each call returns only what came since the one
        // before.
        network->update();
        luax::Object const value = lua.evaluate("heard");
        value.pushTo(lua.state());
        // The copy has to be made before the pop, after which Lua may free the text.
        std::string const text = lua_tostring(lua.state(), -1);
        lua_pop(lua.state(), 1);
        EXPECT_TRUE(lua.run("heard = ''"));
        return text;
    }

    crt::ComponentUse<ovss::Component> settings;
    support::LuaHost lua{registerLuaBindings};
    cstl::ScopedSingleton<net::Manager> network;
};

TEST_F(Shopping, APurchaseBringsItsWholeReceiptWhichIsNotLogged) {
    support::LogCapture const log;
    std::string const purchaseId(100'000, '7');
    buyGems();
    // The ticket ends nothing yet: the purchase is resumed under the same transaction, and the
    // receipt is built from the ticket once it is finished.
    answer(initialized, 2, 0, ticket(purchaseId));
    EXPECT_EQ(heard(), "");
    answer(finished, 2, 0, boughtItem("gems"));
    EXPECT_EQ(heard(), "gems true " + receipt(purchaseId) + ";");
    EXPECT_FALSE(log.contains("777"));

    EXPECT_THAT(
        requests,
        ElementsAre(
            "IapService get_item_list _endNumber=15 _itemGroupId=100 _mode=0 _startNumber=1 _transactionId=1",
            "IapClient purchase _itemGroupId=100 _itemId=gems _mode=0 _transactionId=2",
            "IapClient purchase _mode=0 _purchaseResume=1 _transactionId=2"));
    // The script kept the product beyond its event; it could be read inside the listener but gives
    // nil afterwards.
    EXPECT_TRUE(lua.run("assert(monetizationHelper.getProductId(kept) == nil)"));
}

TEST_F(Shopping, EveryFailedPurchaseEnds) {
    // Coins were offered but not asked for, so this fails without a request and takes no
    // transaction number. The cancelled purchase below is therefore 2 and the one with the
    // incomplete ticket 3.
    ASSERT_TRUE(lua.run("buy('coins')"));
    EXPECT_EQ(heard(), "coins false ;") << "never described";

    buyGems();
    answer(finished, 2, 100);
    EXPECT_EQ(heard(), "gems false ;") << "cancelled";

    buyGems();
    Fields incomplete = ticket("1");
    incomplete.erase("_ticketParam3");
    answer(initialized, 3, 0, incomplete);
    // The incomplete ticket brings two events, the second with an empty product id.
    EXPECT_EQ(heard(), "gems false ; false ;") << "no ticket";
    EXPECT_EQ(requests.size(), 3u);

    buyGems();
    // The reply function is kept, so transaction 4 can still be answered, but the resume that
    // follows finds no provider.
    Tizen::App::AppManager::InstallProvider(BuyAppControlRequest::clientProvider, nullptr);
    answer(initialized, 4, 0, ticket("1"));
    EXPECT_EQ(heard(), "gems false ;") << "can't be resumed";

    buyGems();
    EXPECT_EQ(heard(), "gems false ;") << "can't be started";
}

TEST_F(Shopping, AnswersReachOnlyTheirOwnTransaction) {
    answer(finished, -1, 0, boughtItem("gems"));
    EXPECT_EQ(heard(), "");

    buyGems();
    buyGems();
    buyGems();
    answer(initialized, 2, 0, ticket("first"));
    answer(initialized, 3, 0, ticket("second"));
    // The answers come out of order. Number 2 is answered twice but counts once, and 4 got no
    // ticket, so its purchase succeeds with an empty receipt.
    for (int const transaction : {3, 2, 2, 4}) {
        answer(finished, transaction, 0, boughtItem("gems"));
    }
    EXPECT_EQ(heard(), "gems true " + receipt("second") + ";gems true " + receipt("first") + ";gems true ;");

    buyGems();
    // Transaction 5 belongs to the manager that ends here, and the new one ignores its answer.
    ASSERT_TRUE(lua.run("monetizationHelper.Manager.term() monetizationHelper.Manager.init()"));
    answer(finished, 5, 100);
    EXPECT_EQ(heard(), "") << "too late";
}

TEST_F(Shopping, AnUnreadableListLeavesWhatWasKnown) {
    Fields damaged = list({"coins", "gems"});
    // Only the name of gems is missing, yet the whole list is dropped, coins included. Coins were
    // never described and fail; gems are answered from the list read in the constructor.
    damaged.erase("2_itemName");
    int transaction = 1;
    for (auto const& [id, expected] :
         {std::pair("coins", "no products;"), {"gems", "gems Big gems Shiny $3.50 3.5 $;"}}) {
        ASSERT_TRUE(
            lua.run(std::string("monetizationHelper.Manager.instance():getProductsInfo(luax.Table({ '") + id +
                    "' }))"));
        answer(itemList, ++transaction, 0, damaged);
        EXPECT_EQ(heard(), expected);
    }
}

TEST_F(Shopping, AskingAgainFromTheFailureIsAnsweredInTheNextUpdate) {
    Tizen::App::AppManager::InstallProvider(BuyAppControlRequest::serviceProvider, nullptr);
    // With no provider each request fails. The direct call notes 1 and the first update 2; the
    // request made inside that callback fails an update later, which notes 3. The limit of 9 ends
    // the loop should it fail at once.
    ASSERT_TRUE(lua.run(R"(
        local attempts = 0
        local function ask()
            attempts = attempts + 1
            heard = heard .. attempts
            if attempts < 9 then
                monetizationHelper.Manager.instance():getProductsInfo(luax.Table({ "hat" }))
            end
        end
        net.Manager.instance():getLuaEventHandler():registerListener("onProductFailedCallback", luax.Object(ask))
        ask())"));
    EXPECT_EQ(heard(), "12");
    EXPECT_EQ(heard(), "3");
}

TEST_F(Shopping, EachRequestHasItsOwnAnswerWhateverBecameOfTheOthers) {
    ASSERT_TRUE(lua.run(R"(
        for _, id in ipairs({ "coins", "coins", "gems" }) do
            monetizationHelper.Manager.instance():getProductsInfo(luax.Table({ id }))
        end)"));
    // The requests are 2, 3 and 4. Refusing 2 leaves coins unknown, but gems are known from the
    // constructor, so refusing 4 still describes them. Once answered, 4 is closed and its second
    // answer changes nothing.
    answer(itemList, 2, 100);
    EXPECT_EQ(heard(), "no products;");
    answer(itemList, 3, 0, list({"coins", "gems"}));
    EXPECT_EQ(heard(), "coins Big coins Shiny $3.50 3.5 $;");
    answer(itemList, 4, 100);
    EXPECT_EQ(heard(), "gems Big gems Shiny $3.50 3.5 $;");
    answer(itemList, 4, 0, list({"coins", "gems"}));
    EXPECT_EQ(heard(), "");
}

class Purchases : public ScriptedStore {
protected:
    InAppPurchaseManager& start(cstl::RefPtr<monetization::InAppPurchaseManagerInterface> backEnd) {
        // The manager takes its back end when it starts, so the configuration has to come first.
        InAppPurchaseManager::configure({backEnd});
        manager.emplace();
        (*manager)->purchasedProductEvent.connect(this, &Purchases::onPurchased);
        (*manager)->productsInfoEvent.connect(this, &Purchases::onDescribed);
        return **manager;
    }

    void onPurchased(InAppPurchaseManager::PurchasedProduct const& product) {
        bought.push_back(std::string(product.productId) + " " + product.receipt.c_str());
    }

    void onDescribed(InAppPurchaseManager::Products const& answer) {
        for (monetization::ProductInfo const& product : answer.products) {
            described.push_back(product.title.c_str());
        }
    }

    std::vector<std::string> bought;
    std::vector<std::string> described;
    std::optional<crt::ComponentUse<InAppPurchaseManager>> manager;
};

TEST_F(Purchases, OwnedProductsAreThoseDescribedAndNotConsumable) {
    auto* const backEnd = new monetization::TizenInAppPurchaseManager("100");
    InAppPurchaseManager& purchases = start(backEnd);
    backEnd->markProductConsumable("gems");
    monetization::ProductIds ids;
    ids.pushGrowing("gems");
    ids.pushGrowing("staff");
    purchases.getProductsInfo(ids);
    answer(itemList, 1, 0, list({"gems", "staff", "hat"}));
    purchases.getPurchasedProducts();
    // The store lists all three, but gems are consumable and "hat" was never asked about, which
    // leaves staff.
    answer("OnPurchasedItemInformationListReceived", 2, 0, list({"gems", "staff", "hat"}));
    EXPECT_THAT(bought, ElementsAre("staff paid-staff"));
}

TEST_F(Purchases, ARunningManagerKeepsItsBackEndAndItsEndClearsTheConfiguration) {
    InAppPurchaseManager& purchases = start(new monetization::DummyInAppPurchaseManager);
    // The running manager goes on with the dummy, which answers within the call and hands the
    // given receipt back.
    InAppPurchaseManager::configure({new monetization::TizenInAppPurchaseManager("100")});
    monetization::ProductIds ids;
    ids.pushGrowing("gems");
    purchases.getProductsInfo(ids);
    EXPECT_THAT(described, ElementsAre("gems"));
    purchases.purchaseProduct("gems", "as given");
    EXPECT_THAT(bought, ElementsAre("gems as given"));

    // emplace() ends the old manager before it makes the new one. That end clears the
    // configuration too, so this one has no back end, and the purchase only leaves an error in the
    // log.
    manager.emplace();
    support::LogCapture const log;
    (*manager)->purchaseProduct("gems", nullptr);
    EXPECT_THAT(log.texts(ovs::MSG_ERROR), ElementsAre("purchaseProduct requested: gems; receipt: false"));
}

TEST(StoreRecords, AreEqualWhateverTheirReservedTextsAre) {
    BuyPurchasedItemInformation const item;
    BuyPurchasedItemInformation same;
    same.reserved1 = same.reserved2 = "x";
    EXPECT_TRUE(item == same);

    // Each differs from item in one field, so a field left out of the comparison shows up by its
    // index.
    BuyPurchasedItemInformation others[4];
    others[0].itemId = others[1].itemDescription = others[2].paymentId = "x";
    others[3].itemPrice = 1;
    for (BuyPurchasedItemInformation const& other : others) {
        EXPECT_FALSE(item == other) << &other - others;
    }

    BuyTicketInformation const ticket;
    BuyTicketInformation otherTicket;
    EXPECT_TRUE(ticket == otherTicket);
    otherTicket.ticketParam3 = "x";
    EXPECT_FALSE(ticket == otherTicket);
}

class StoreClient : public ScriptedStore, public BuyListener {
protected:
    void OnItemInformationListReceived(int, int code, BuyItemList<BuyItemInformation> const& list) override {
        heard = std::to_string(code);
        for (BuyItemInformation const& item : list) {
            heard += " " + item.GetFormattedPrice(true).ToUtf8();
        }
    }

    void OnCountryListReceived(int, int, Tizen::Base::Collection::IMap const& countries) override {
        for (auto const& name : countries.GetKeys()) {
            heard += (name + "=" + *countries.GetValue(name)).ToUtf8();
        }
    }

    std::string heard;
    BuyEngine engine{*this,
                     {.mode = 1, .deviceModel = "phone", .mcc = "250", .mnc = "01", .itemGroupId = "100"}};
};

TEST_F(StoreClient, ChecksTheCodeAndEveryFieldOfAList) {
    engine.RequestItemInformationList(9, 1, 2);
    EXPECT_THAT(requests[0],
                testing::HasSubstr("_deviceModel=phone _endNumber=2 _itemGroupId=100 _mcc=250 _mnc=01"));

    // Fields named here win, as merge() keeps keys that are already there. Without pennies 3.5
    // rounds to 4, and a range from 2 to 1 is an empty list. A price that is no number, a negative
    // total or an end far beyond the items present turns code 0 into 9201, while 9202 arrives as
    // -1.
    std::tuple<int, Fields, char const*> const cases[] = {
        {9203, {}, "9203 $3.50"},
        {9202, {}, "-1 $3.50"},
        {0, {{"1_hasPenny", "true"}, {"1_unitPrecedes", "0"}}, "0 4$"},
        {0, {{"_startNumber", "2"}}, "0"},
        {0, {{"1_itemPrice", "free"}}, "9201"},
        {0, {{"_totalCount", "-1"}}, "9201"},
        {0, {{"_endNumber", "2147483647"}}, "9201"},
    };
    for (auto [code, fields, expected] : cases) {
        fields.merge(list({"gems"}));
        answer(itemList, 9, code, fields);
        EXPECT_EQ(heard, expected);
    }
}

TEST_F(StoreClient, ARequestIsSetUpOnceBeforeItsUse) {
    namespace Result = Tizen::Result;
    BuyAppControlRequest request;
    // A refused Construct() leaves the request as it was: Add() and Start() fail, and a valid
    // Construct() still works. After that one, another is refused.
    EXPECT_EQ(request.Construct("", nullptr), Result::InvalidArgument);
    EXPECT_EQ(request.Add("_early", 1), Result::Failure);
    EXPECT_EQ(request.Start(engine), Result::Failure);

    EXPECT_EQ(request.Construct(request.purchasedListOperation, nullptr), Result::Success);
    EXPECT_EQ(request.Construct(request.purchaseOperation, nullptr), Result::InvalidState);
    EXPECT_EQ(request.Add("_number", -7), Result::Success);
    EXPECT_EQ(request.Start(engine), Result::Success);
    EXPECT_THAT(requests, ElementsAre("IapService get_purchased_item_list _number=-7"));

    Tizen::App::AppManager::InstallProvider(request.serviceProvider, nullptr);
    EXPECT_EQ(request.Start(engine), Result::ObjectNotFound);
}

TEST_F(StoreClient, ReadsTheCountriesThatArePresentWhateverTheRange) {
    engine.RequestCountryList(4);
    EXPECT_THAT(requests, ElementsAre("IapService get_country_list _transactionId=4"));
    // The range runs from 2 to the largest int, so going through it number by number is out of the
    // question. Country 1 lies before the range and 5 has no code, which leaves Norway at the very
    // end.
    answer("OnCountryListReceived", 4, 0,
           {{"_startNumber", "2"},
            {"_endNumber", "2147483647"},
            {"1_countryName", "Before the range"},
            {"1_mcc", "1"},
            {"5_countryName", "Without a code"},
            {"2147483647_countryName", "Norway"},
            {"2147483647_mcc", "242"}});
    EXPECT_EQ(heard, "Norway=242");
}

} // namespace
