/*
 * Holds the compiled schemas to fixed values, so that a change to a proto file which would disturb
 * the exchange with the servers shows here. One test compares the serialized size of each file's
 * descriptor, the other the exact bytes of two small messages.
 */
#include "protocol/rpc.pb.h"
#include "protocol/shop.pb.h"

#include <google/protobuf/descriptor.pb.h>
#include <gtest/gtest.h>

namespace {

using namespace std::string_literals;

// The servers' descriptors have these sizes, so most changes of a name or an option show here.
TEST(Schemas, MatchTheServersDescriptorSizes) {
    // An enum's options take four bytes here: key and length of the options, then key and value of
    // allow_alias.
    constexpr size_t allowAliasOption = 4;
    std::pair<char const*, size_t> const sizes[] = {
        {"app_version", 225},
        {"balance_log", 262},
        {"billing", 1013},
        {"bug_report", 197},
        {"championship", 512},
        {"chat", 758},
        {"cheat", 188},
        {"dailybonus", 122},
        {"mana", 427},
        {"matchmaking", 120},
        {"playerstorage", 3741},
        {"rpc", 74},
        {"score", 336},
        {"shop", 2064 + allowAliasOption},
        {"tournamentProto", 596},
        {"traffic_proxy", 373},
        {"wrapper", 74},
    };
    for (auto const& [package, size] : sizes) {
        auto const* file =
            google::protobuf::DescriptorPool::generated_pool()->FindFileByName(package + ".proto"s);
        ASSERT_NE(file, nullptr) << package;
        google::protobuf::FileDescriptorProto descriptor;
        file->CopyTo(&descriptor);
        EXPECT_EQ(descriptor.ByteSizeLong(), size) << package;
    }
}

TEST(Schemas, EncodeAsTheServersExpect) {
    rpc::RpcDescr envelope;
    envelope.set_id("ab");
    envelope.set_data("\x08\x01");
    envelope.set_encryption(1);
    // The letters are written as hex too, since \x02 followed by a plain a would be read as one
    // longer escape. The last pair is the key 3 * 8 + 0 = 0x18 and the value 1.
    EXPECT_EQ(envelope.SerializePartialAsString(), "\x0A\x02\x61\x62\x12\x02\x08\x01\x18\x01");

    shop::ShopItem item;
    item.set_id("a");
    item.set_type("b");
    item.mutable_price()->set_type(billing::GameCurrency::Gold);
    item.mutable_price()->set_amount(5);
    EXPECT_EQ(item.SerializePartialAsString(), "\x0A\x01\x61\x12\x01\x62\x1A\x04\x08\x02\x10\x05");
}

} // namespace
