/*
 * Checks how the model tree travels as records, through files and over a network link. The file
 * tests load and save through the manager and judge the result by the nodes, the bytes and the
 * log. The link tests start a Python script as the other side and call update() in a loop until a
 * condition holds. Loading can create a node only if a factory for its kind exists, so tests that
 * expect new nodes keep factories alive meanwhile.
 */
#include "game/model/RemoteSyncClient.h"
#include "game/model/RemoteSyncServer.h"
#include "tests/model/ModelFixture.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/files/MountedFolder.h"
#include "tests/support/python_peer/PythonPeer.h"

namespace model {
namespace {

using namespace std::string_literals;

constexpr char const* peerScript = "tests/model/sync_peer.py";

// The group "g", holding the integer "n" = 258 and the text "t" = "hi".
// clang-format off
std::string const recordFile =
    "\1\0\0\0" "\0\0\0\0" "\x09\0\0\0" "\1\0" "\1g\0" "\x5B\xAB\x6B\x9F"
    "\1\0\0\0" "\0\0\0\0" "\x0B\0\0\0" "\1.g\0" "\1n\0" "\x46\x37\x85\x3C"
    "\1\0\0\0" "\3\0\0\0" "\x05\0\0\0" "\4" "\0\0\1\2"
    "\1\0\0\0" "\0\0\0\0" "\x0B\0\0\0" "\1.g\0" "\1t\0" "\x08\xE9\xC8\xFE"
    "\1\0\0\0" "\3\0\0\0" "\x05\0\0\0" "\4" "\1hi\0"s;
// clang-format on

class Sync : public ModelFixture {
protected:
    support::MountedFolder folder;
};

TEST_F(Sync, ARecordFileLoadsAndSavesAsTheSameBytes) {
    Factory<GroupNode> groups;
    Factory<IntNode> integers;
    Factory<CharNode> texts;
    folder.write("in", recordFile);
    manager->loadAbsolute("/in");
    ASSERT_NE(at("g.t"), nullptr) << log.text();
    // The file stores the number with its high byte first: 0, 0, 1, 2 gives 256 + 2.
    EXPECT_EQ(nodeCast<IntNode>(at("g.n"))->getValue(), 258);
    EXPECT_STREQ(nodeCast<CharNode>(at("g.t"))->getValue(), "hi");

    manager->saveAbsoluteFrom(root, folder.path("out").c_str());
    EXPECT_EQ(folder.read("out"), recordFile);
}

TEST_F(Sync, WithoutFactoriesOnlyExistingNodesOfTheRightKindAreUpdated) {
    add("", "g");
    // The file holds an integer under this name. The node of another kind must be neither replaced
    // nor given the value.
    auto* const wrongKind = add<FloatNode>("g", "n");
    folder.write("in", recordFile);
    manager->loadAbsolute("/in");
    EXPECT_EQ(wrongKind->getValue(), 0);
    EXPECT_EQ(at("g.t"), nullptr);
    EXPECT_TRUE(log.contains("already has child: n, but it has other rtti"));
    EXPECT_TRUE(log.contains("failed to create node by unknown rtti"));
}

TEST_F(Sync, LongTextsColoursAndMatricesSurviveARoundTrip) {
    std::string const longText(10000, 'x');
    math::Matrix43 const matrix{{{1, 2, 3}, {4, 5, 6}, {7, 8, 9}, {10, 11, 12}}};
    // A text of 10000 characters survives, one of 20000 is refused when saving, so the limit lies
    // between the two.
    add<CharNode>("", "long")->setValue(longText.c_str());
    add<CharNode>("", "tooLong")->setValue(std::string(20000, 'x').c_str());
    add<MatrixNode>("", "matrix")->setValue(matrix);
    // Four floats with the high byte first: 1, 2, 3 and 4. The `s` suffix keeps the zero bytes, at
    // which a plain C string would end.
    std::string const colour = "\x3F\x80\0\0\x40\0\0\0\x40\x40\0\0\x40\x80\0\0"s;
    auto stream = net::rpc::StreamBoth::reader(cstl::asBytes(colour.data(), colour.size()));
    add<ColorNode>("", "colour")->readValue(stream);
    manager->saveAbsoluteFrom(root, folder.path("file").c_str());
    EXPECT_TRUE(log.contains("value is too long: .tooLong"));

    // Without the emptying, the load would only update the old nodes and prove nothing about
    // creating them.
    root->clear();
    Factory<CharNode> texts;
    Factory<MatrixNode> matrices;
    Factory<ColorNode> colours;
    manager->loadAbsolute("/file");
    EXPECT_EQ(nodeCast<CharNode>(at("long"))->getValue(), longText);
    EXPECT_EQ(nodeCast<MatrixNode>(at("matrix"))->getValue(), matrix);
    EXPECT_EQ(nodeCast<ColorNode>(at("colour"))->getValue(), math::Vector4(1, 2, 3, 4));
}

TEST_F(Sync, FilesThatCannotBeOpenedOrWrittenAreLogged) {
    add<IntNode>("", "n");
    manager->loadAbsolute("/missing");
    manager->loadAbsolute(nullptr);
    manager->saveAbsoluteFrom(root, folder.path("no/folder").c_str());
    // This device can be opened but fails when data is written, whereas the path above already
    // fails to open. Both ways must be logged.
    manager->saveAbsoluteFrom(root, "/dev/full");
    EXPECT_EQ(log.count("Manager::loadAbsolute() failed for: "), 2u);
    EXPECT_EQ(log.count("Manager::saveAbsoluteFrom() failed for: "), 2u);
}

TEST_F(Sync, DamagedRecordFilesDoNoHarm) {
    // No factories exist here, so these nodes are needed for the damaged values to reach any node
    // at all.
    add("", "g");
    add<IntNode>("g", "n");
    add<CharNode>("g", "t");
    auto const load = [&](std::vector<std::byte>& bytes) {
        folder.write("in", bytes);
        // Dropping the messages of earlier rounds makes the returned verdict speak for this load
        // alone.
        log.clear();
        manager->loadAbsolute("/in");
        return !log.contains("malformed record");
    };
    // A damaged file may still change the tree, so the pools need not balance.
    support::expectSurvivesDamage(cstl::asBytes(recordFile.data(), recordFile.size()), load,
                                  {.mutations = 300, .expectsNoLeaks = false});
}

TEST_F(Sync, APeerGetsTheTreeAndItsChangesAndEditsItWithoutEcho) {
    auto* const number = add<IntNode>("", "n");
    number->setValue(3);
    add("", "g");
    auto* const text = add<CharNode>("g", "t");
    // Port 0 lets the system pick a free one, which the peer then learns through its arguments.
    auto* const server = RemoteSyncServer::createInstance(&*manager, 0);
    // The server moves forward only inside update(), so each wait has to keep calling it before it
    // looks at the condition.
    auto const serveUntil = [&](auto condition) {
        return support::waitUntil([&] {
            server->update(0);
            return condition();
        });
    };

    support::PythonPeer peer(peerScript, {"client", std::to_string(server->getPort())});
    ASSERT_TRUE(serveUntil([&] { return text->getValue() == "from the peer"s; }));
    EXPECT_EQ(number->getValue(), 3) << "the malformed packets came first";

    ASSERT_TRUE(serveUntil([&] { return log.contains("incoming link rejected"); }));
    number->setValue(5);
    add<BoolNode>("", nullptr);
    // The peer's edit removes "g" and the text inside it, so `text` must not be used from here on.
    ASSERT_TRUE(serveUntil([&] { return at("g") == nullptr && !server->isConnected(); }));

    peer.writeLine("come again");
    // The peer connects anew after the line it was sent, which shows that the server still serves
    // after a lost link.
    ASSERT_TRUE(serveUntil([&] { return number->getValue() == -1; }));
    EXPECT_EQ(peer.finish(), 0);
}

TEST_F(Sync, AServerWhosePortIsTakenSaysSoAndStaysIdle) {
    RemoteSyncServer first(&*manager, 0);
    // The first server already holds this port. The second one must bear an update() without a
    // driver and report port 0.
    RemoteSyncServer second(&*manager, first.getPort());
    second.update(0);
    EXPECT_TRUE(log.contains(ovs::MSG_CRITICAL, "failed to create server driver"));
    EXPECT_EQ(second.getPort(), 0);
}

TEST_F(Sync, AClientConnectsOnceAnswersChangesAndKnowsTheTreeAgain) {
    auto* const number = add<IntNode>("", "n");
    auto* const client = RemoteSyncClient::createInstance(&*manager);
    // The port is beyond 65535, the highest possible one.
    client->connect("127.0.0.1:70000");
    EXPECT_TRUE(log.contains(ovs::MSG_WARNING, "failed to establish client link"));

    Factory<IntNode> integers;
    // Integer division turns 12 into 10 and the answer into 18. Setting the value notifies this
    // observer again, but 18 gives 18, which is no change, so the nesting ends.
    Reaction<> answerer([&](BaseNode*, EventCode) { number->setValue(number->getValue() / 10 * 10 + 8); });
    number->addObserver(&answerer);
    support::PythonPeer peer(peerScript, {"server"});
    std::string const address = "127.0.0.1:" + std::to_string(peer.readPort());
    for (int round = 0; round < 2; ++round) {
        client->connect(address.c_str());
        // The second call comes while the first link is being set up and must be rejected, once in
        // each of the two rounds.
        client->connect(address.c_str());
        ASSERT_TRUE(support::waitUntil([&] {
            client->update(0);
            return !client->isConnected();
        }));
    }
    EXPECT_EQ(log.count("rejected connection initializing"), 2u);
    EXPECT_EQ(peer.finish(), 0);
    // The tree holds "n" and one node from the peer. The second round must recognise that node
    // instead of adding it again.
    EXPECT_EQ(root->getSubsCount(), 2u);
    EXPECT_EQ(nodeCast<IntNode>(at("[1]"))->getValue(), 17);
}

} // namespace
} // namespace model
