/*
 * Lets Lua scripts start and stop the product manager, request product data, buy a product and
 * read the message that lists products. A script takes a product from that message and passes it
 * to free functions that return one value at a time.
 */
#include "game/monetization/ScriptBridge.h"
#include "game/monetization/products/RpcProductMessage.h"
#include "lua/bind/Namespace.h"
#include "luax/Table.h"

using namespace lua::bind;
using monetization::ProductInfo;
using monetizationHelper::Manager;
using monetizationHelper::RpcProductMessage;

namespace {

ProductInfo const* getProduct(RpcProductMessage const& self, int index) {
    // A negative index gives null and does not reach the message. Other indexes are passed on
    // unchanged.
    return index >= 0 ? self.getProduct(index) : nullptr;
}

// The member pointer is a template argument, so each text field gets its own reader. The result
// points into the product's string and is valid only while that string lives unchanged.
template <auto Text>
char const* textOf(ProductInfo const& product) {
    return (product.*Text).c_str();
}

} // namespace

void registerMonetizationHelperBindings(lua_State* state) {
    Namespace space(state, "monetizationHelper");
    // init tells only whether an instance exists, as true or false. The object itself comes from
    // "instance".
    space.beginClass<Manager>("Manager")
        .function("init", [] { return Manager::createInstance() != nullptr; })
        .function<&Manager::destroyInstance>("term")
        .singleton("instance")
        .method<&Manager::getProductsInfo, NilAllowed>("getProductsInfo")
        .method<&Manager::purchaseProductMarket, NilAllowed>("purchaseProductMarket");

    // DiesWithSelf ties a product to its message, so a script must keep the message for as long as
    // it uses the product.
    space.beginClass<RpcProductMessage>("RpcProductMessage")
        .method<&RpcProductMessage::getProductsCount>("getProductsCount")
        .method<&getProduct, DiesWithSelf>("getProduct");

    space.function<&textOf<&ProductInfo::id>>("getProductId")
        .function<&textOf<&ProductInfo::title>>("getProductTitle")
        .function<&textOf<&ProductInfo::descr>>("getProductDescr")
        .function<&textOf<&ProductInfo::price>>("getProductPrice")
        .function("getProductPriceNum", [](ProductInfo const& product) { return product.priceNum; })
        .function<&textOf<&ProductInfo::priceLocale>>("getProductPriceLocale");
}
