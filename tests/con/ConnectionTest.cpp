#include "con/Client.h"
#include "con/Pool.h"
#include "con/game/GameServer.h"
#include "con/game/System.h"
#include "fs/System.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/files/MemoryDrive.h"
#include "tests/support/log/LogCapture.h"

#include <gtest/gtest.h>

#include <deque>

namespace con {
namespace {

using support::waitUntil;

constexpr uint32_t loopback = 0x7F000001;

/// The oldest message; "" when there is none, and "too long" when it exceeds the buffer.
std::string pop(POOL& pool, size_t bufferSize = 64) {
    std::string text(bufferSize, '\0');
    std::optional<size_t> const length = pool.pop(std::as_writable_bytes(std::span(text)));
    return length ? text.substr(0, *length) : "too long";
}

struct Client final : CLIENT {
    explicit Client(uint16_t port, uint32_t flags = ConnectionInfo::Network)
        : CLIENT({.flags = flags | ConnectionInfo::HasAddress | ConnectionInfo::HasPort,
                  .address = loopback,
                  .port = port}) {}
    ~Client() override { close(); }

    void onReceive(cstl::Bytes message) override { inbox.push(message); }
    void onDisconnected() override { ++disconnections; }

    POOL inbox{4, 64, "inbox"};
    std::atomic<int> disconnections = 0;
};

class Connections : public testing::Test, public game::ServerListener {
protected:
    void clientConnected(ConnectionInfo const&, int) override { ++connections; }
    void received(cstl::Bytes message, int index) override { server->send(index, message); }
    void clientDisconnected(int) override {}

    support::LogCapture log;
    gmp::HandlerCollections collections;
    cstl::ScopedSingleton<game::System> system;
    std::atomic<int> connections = 0;
    std::unique_ptr<SERVER> server = game::createGameServer(*this, 0);
    uint16_t const port = server->info().port;
};

TEST_F(Connections, AServerTakesTenClientsOnceItAccepts) {
    Client early(port);
    early.connect();
    ASSERT_TRUE(waitUntil([&] { return early.send(cstl::asBytes("hello?")) == NoLink; }));
    EXPECT_EQ(server->broadcast(cstl::asBytes("anybody?")), NoClients);

    server->setAccepting(true);
    std::deque<Client> clients;
    for (int count = 1; count <= SERVER::maxClients; ++count) {
        ASSERT_TRUE(clients.emplace_back(port).connect());
        ASSERT_TRUE(waitUntil([&] { return connections == count; }));
    }
    early.connect();
    ASSERT_TRUE(waitUntil([&] { return early.send(cstl::asBytes("hello?")) == NoLink; }));

    EXPECT_EQ(clients[3].send(cstl::asBytes("echo")), Done);
    EXPECT_TRUE(waitUntil([&] { return pop(clients[3].inbox) == "echo"; }));
    EXPECT_EQ(server->broadcast(cstl::asBytes("all")), Done);
    for (Client& client : clients) {
        EXPECT_TRUE(waitUntil([&] { return pop(client.inbox) == "all"; }));
    }

    EXPECT_EQ(server->disconnect(3), Done);
    EXPECT_TRUE(waitUntil([&] { return clients[3].disconnections == 1; }));
    EXPECT_EQ(server->send(3, {}), NoLink);
    for (int index : {-1, 10}) {
        EXPECT_EQ(server->send(index, {}), BadIndex);
        EXPECT_EQ(server->clientInfo(index), nullptr);
    }
    clients.clear();
    EXPECT_TRUE(waitUntil([&] { return !server->hasClients(); }));
}

TEST_F(Connections, ARefusedClientHearsTheConnectionBeforeItsEnd) {
    struct Refused final : CLIENT {
        explicit Refused(uint16_t port)
            : CLIENT({.flags = ConnectionInfo::Network | ConnectionInfo::HasAddress | ConnectionInfo::HasPort,
                      .address = loopback,
                      .port = port}) {}
        ~Refused() override { close(); }

        void onReceive(cstl::Bytes) override {}
        void onConnected(bool) override { hasStarted = true; }
        void onDisconnected() override { hasEnded = hasStarted ? InTurn : TooEarly; }

        enum End { None, InTurn, TooEarly };
        std::atomic<bool> hasStarted = false;
        std::atomic<End> hasEnded = None;
    };
    for (int round = 0; round < 200; ++round) {
        Refused client(port);
        ASSERT_TRUE(client.connect());
        ASSERT_TRUE(waitUntil([&] { return client.hasEnded != Refused::None; }));
        ASSERT_EQ(client.hasEnded, Refused::InTurn) << round;
    }
}

TEST_F(Connections, AClientChecksAndUsesTheRecordThatItIsGiven) {
    server->setAccepting(true);
    Client client(1);
    ConnectionInfo byName{.flags = ConnectionInfo::HasHostName, .hostName = "127.0.0.1", .port = port};
    EXPECT_FALSE(client.connect(&byName));
    byName.flags |= ConnectionInfo::HasPort;
    EXPECT_TRUE(client.connect(&byName));
    EXPECT_TRUE(client.connect(&byName));
    EXPECT_FALSE(client.reconnect(&byName));
    EXPECT_EQ(client.disconnections, 1);
    EXPECT_TRUE(waitUntil([&] { return connections == 2; }));
    EXPECT_FALSE(Client(port, 0).isReady());
}

TEST_F(Connections, TheRegistryIsBoundedAndClosesWhatOutlivesIt) {
    EXPECT_EQ(game::createGameServer(*this, port), nullptr);
    std::deque<Client> idle;
    for (size_t count = 0; count < System::maxHandles; ++count) {
        idle.emplace_back(port, 0);
    }
    EXPECT_FALSE(Client(port).isReady());
    EXPECT_EQ(log.count("Not enough space to store client handle"), 1u);
    idle.clear();

    game::System::destroyInstance();
    EXPECT_TRUE(log.contains("Forcing closing conection server ip: 0; port: " + std::to_string(port)));
    EXPECT_FALSE(server->isReady());
}

TEST_F(Connections, NetCfgStoresNameAndKeyOnlyOnSuccess) {
    support::ExpandingFileSystem fileSystem;
    fs::System::AddDrive<support::MemoryDrive>()->files["key"] = std::string(40, 'k');
    EXPECT_EQ(gmp::dispatchCommand("netcfg \"my net\" key"), gmp::CMD_DONE);
    EXPECT_EQ(gmp::dispatchCommand("WpaKey secret"), gmp::CMD_DONE);
    for (std::string const& line :
         std::vector<std::string>{"NetCfg other", "NetCfg other missing", "WpaKey secret extra",
                                  "NetCfg other " + std::string(400, 'p')}) {
        EXPECT_EQ(gmp::dispatchCommand(line.c_str()), gmp::CMD_FAILED) << line;
    }
    EXPECT_STREQ(system->networkName(), "my net");
    EXPECT_EQ(system->networkKey(), std::string(31, 'k'));
    EXPECT_FALSE(log.contains("secret") || log.contains("kkk")) << log.text();
}

TEST(MessagePool, OverflowsByItsPolicyAndKeepsWhatDoesNotFitTheBuffer) {
    struct Pool final : POOL {
        explicit Pool(OverflowPolicy policy) : POOL(2, 2, "test"), policy(policy) {}
        OverflowPolicy onOverflow(cstl::Bytes) override { return policy; }
        OverflowPolicy policy;
    };
    for (auto [policy, isTaken, left] : {std::tuple(POOL::DropOldest, true, "bbc"),
                                         {POOL::DropNewest, true, "aabb"},
                                         {POOL::Refuse, false, "aabb"}}) {
        Pool pool(policy);
        EXPECT_FALSE(pool.push({}) || pool.push(cstl::asBytes("abc")));
        EXPECT_TRUE(pool.push(cstl::asBytes("aa")) && pool.push(cstl::asBytes("bb")));
        EXPECT_EQ(pool.push(cstl::asBytes("c")), isTaken);
        EXPECT_EQ(pop(pool, 1), "too long");
        std::string const first = pop(pool);
        EXPECT_EQ(first + pop(pool), left);
        EXPECT_EQ(pop(pool), "");
    }
    POOL plain(1, 2, "plain");
    EXPECT_TRUE(plain.push(cstl::asBytes("aa")) && plain.push(cstl::asBytes("bb")));
    EXPECT_EQ(pop(plain), "bb");
    EXPECT_FALSE(POOL(0x10000, 0x10001, "overflowing").isReady());
}

} // namespace
} // namespace con
