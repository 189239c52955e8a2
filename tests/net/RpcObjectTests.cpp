/*
 * Tests the remote-call objects from the bytes upwards: how a stream encodes values, how a group
 * gives ids to Speaker objects, how the manager finds groups by name, and how memory for calls is
 * lent. An attached object is found in its group by its id, and either of the two may be destroyed
 * first.
 */
#include "net/rpc/Manager.h"
#include "net/rpc/groups/DeferredDirectCall.h"
#include "tests/net/NetTest.h"
#include "tests/net/Speaker.h"

#include <set>

namespace net::test {
namespace {

using rpc::groups::DeferredDirectCall;

TEST(RpcStream, EncodesVarintsAndStrings) {
    std::byte memory[64];
    auto writer = rpc::StreamBoth::writer(memory);
    // Seven bits a byte, lowest first, with the top bit set while more follow: 300 = 2 x 128 + 44
    // gives AC 02. A string starts with 00 for null and 01 otherwise, so null and "" stay apart.
    for (uint64_t const value : {0u, 127u, 128u, 300u, 0xFFFFFFFFu}) {
        writer.writeVarUInt64(value);
    }
    for (char const* text : {static_cast<char const*>(nullptr), "", "abc"}) {
        writer.writeString(text);
    }
    EXPECT_EQ(cstl::asText(writer.written()), fromHex("00 7F 8001 AC02 FFFFFFFF0F  00 0100 0161626300"));

    // The first value has 36 bits; reading it as 32 drops the upper ones but takes all six bytes,
    // so 7 comes next. The lone 80 ends too early and fails the reader.
    std::string const overlong = fromHex("FFFFFFFFFF01 07 80");
    auto reader = rpc::StreamBoth::reader(cstl::asBytes(overlong));
    EXPECT_EQ(reader.readVarUInt32(), 0xFFFFFFFF);
    EXPECT_EQ(reader.readVarUInt32(), 7u);
    EXPECT_TRUE(reader.ok());
    reader.readVarUInt32();
    EXPECT_FALSE(reader.ok());
}

TEST(RpcGroup, NumbersObjectsFromOneAndReusesTheLastFreedId) {
    LogCapture log;
    DeferredDirectCall group(3, {});
    Speaker first(&group), second(&group), third(&group), surplus(&group);
    EXPECT_EQ(std::vector({first.id(), second.id(), third.id(), surplus.id()}), std::vector({1, 2, 3, -1}));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "full"));

    // 2 is freed last, so the next object gets 2 and not 1. The loop leaves out 3, which is still
    // in use.
    first.detach();
    second.detach();
    for (uint32_t const id : {0u, 1u, 2u, 4u, 0xFFFFFFFFu}) {
        EXPECT_EQ(group.getObject(id), nullptr) << id;
    }
    EXPECT_TRUE(surplus.attach(&group));
    EXPECT_EQ(group.getObject(2), &surplus);
    EXPECT_EQ(surplus.findMethod(2), &surplus.rpc_mix);
    EXPECT_EQ(surplus.findMethod(surplus.methodCount()), nullptr);
}

TEST(RpcGroup, NeverGivesOneSlotToTwoThreads) {
    DeferredDirectCall group(4, {});
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] {
            Speaker speaker;
            for (int round = 0; round < 2000; ++round) {
                // There is no detach() in between: attaching again must first free the old id, as
                // four speakers can already fill the group.
                ASSERT_TRUE(speaker.attach(&group));
                ASSERT_EQ(group.getObject(speaker.id()), &speaker);
            }
        });
    }
}

TEST(RpcGroup, MayEndBeforeItsObjects) {
    Speaker speaker;
    {
        DeferredDirectCall group(1, {});
        speaker.attach(&group);
    }
    // The destroyed group must have cleared the speaker's pointer to it; a call without a group
    // then just has to return.
    EXPECT_EQ(speaker.group(), nullptr);
    speaker.rpc_ping();
}

TEST(RpcManager, FindsGroupsByExactNameAndRefusesWhatDoesNotFit) {
    crt::ComponentUse<rpc::Manager> manager;
    DeferredDirectCall first(1, {}), other(1, {});
    LogCapture log;
    EXPECT_FALSE(manager->registerGroup(std::string(64, 'n').c_str(), &first));
    EXPECT_TRUE(manager->registerGroup(std::string(63, 'n').c_str(), &first));
    // With the name of 63 characters this makes 16 groups, the limit.
    for (int i = 1; i < 16; ++i) {
        EXPECT_TRUE(manager->registerGroup(("group" + std::to_string(i)).c_str(), &other));
    }
    EXPECT_FALSE(manager->registerGroup("seventeenth", &first));

    Speaker speaker;
    EXPECT_FALSE(speaker.attach("Group15"));
    // One error each for the name of 64 characters, the seventeenth group and the capital G.
    EXPECT_EQ(log.texts(ovs::MSG_ERROR).size(), 3u) << log.text();

    EXPECT_EQ(manager->unregisterGroup(std::string(63, 'n').c_str()), &first);
    EXPECT_EQ(manager->unregisterGroup("seventeenth"), nullptr);
    EXPECT_TRUE(speaker.attach("group15"));
    EXPECT_EQ(speaker.group(), &other);
}

TEST(RpcManager, NeverLendsCallMemoryTwiceAndReusesIt) {
    rpc::Buffer& buffer = rpc::ManagerBuffer::buffer;
    std::span<std::byte> outlivesManager;
    {
        crt::ComponentUse<rpc::Manager> manager;
        manager->allocThreadBuffer();
        std::span<std::byte> const own = buffer.acquire(), shared = buffer.acquire(),
                                   spare = buffer.acquire();
        EXPECT_EQ(std::set({own.data(), shared.data(), spare.data()}).size(), 3u);
        EXPECT_EQ(std::set({own.size(), shared.size(), spare.size()}), std::set<size_t>{16384});
        for (std::span<std::byte> const memory : {spare, shared, own}) {
            buffer.release(memory);
        }
        // Without a buffer of its own, the thread is lent the shared one that was given back.
        manager->releaseThreadBuffer();
        outlivesManager = buffer.acquire();
        EXPECT_EQ(outlivesManager.data(), shared.data());
    }
    // Memory on loan must stay valid after the manager's use has ended, until it is released.
    outlivesManager.back() = std::byte{1};
    buffer.release(outlivesManager);
}

} // namespace
} // namespace net::test
