/*
 * Reads files over HTTP and over a TCP protocol from a Python server process on this machine and
 * compares them with the bytes in a temporary folder. A test starts the server in some mode, which
 * sets the address, and then connects, which mounts a client driver at the root of the file
 * manager. HttpServer and TcpServer differ in how they build that driver, and the log and the
 * server's record of requests show what passed between the two sides.
 */
#include "fs/async/Manager.h"
#include "fs/networking/HttpClientDriver.h"
#include "fs/networking/TurboClientDriver.h"
#include "tests/support/files/FileChecks.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/python_peer/PythonPeer.h"
#include "tests/support/temp_folder/TempFolder.h"

#include <gmock/gmock.h>

namespace {

using namespace fs::async;
using namespace support;

class FileServer : public testing::Test {
protected:
    FileServer() {
        folder.write("game/Big.bin", big);
        // These files hold the same 300 bytes, so a difference between their cases comes from how
        // the server treats the name.
        for (char const* name :
             {"a/plain", "a b\r\nc", "closes", "hangs-up", "ignores-ranges", "long-head", "many-lines",
              "no-length", "noisy", "odd-length", "old-version", "retires", "too-short", "trickles"}) {
            folder.write("game/" + std::string(name), small);
        }
    }

    void startServer(char const* kind, char const* mode) {
        // Replacing the process ends the previous server first, and the address has to be built
        // anew because the new one reports its own port.
        server.emplace("tests/fs_networking/file_servers.py",
                       std::vector<std::string>{kind, folder.path(), mode});
        address = "127.0.0.1:" + std::to_string(server->readPort());
    }

    // Passes on the manager's answer, through which a driver that could not start shows itself as
    // false.
    bool mount(DriverPtr const& driver) {
        manager->unmount("/");
        return manager->mount(driver, "/");
    }

    std::string const big = sampleBytes(600000);
    std::string const small = sampleBytes(300, 2);
    TempFolder folder;
    std::optional<PythonPeer> server;
    std::string address;
    LogCapture log;
    // Declared last and so destroyed first, while the log, the server and the folder still exist.
    cstl::ScopedSingleton<Manager> manager{2u};
};

class HttpServer : public FileServer {
protected:
    void start(char const* mode) {
        startServer("http", mode);
        connect("files.test");
    }

    // The connection goes to address, whereas hostName is merely what the request names as its
    // host. It may be null.
    void connect(char const* hostName, std::string const& root = "/game/") {
        DriverPtr driver;
        networking::createHttpClientDriver(driver, 2, address.c_str(), hostName, root.c_str(), IgnoreCase);
        ASSERT_TRUE(mount(driver));
    }
};

TEST_F(HttpServer, RangesEqualTheSourceWithAndWithoutAListing) {
    // Without a usable listing the driver falls back to asking the server, so the reads must give
    // the same results in each mode.
    for (std::string const mode : {"listing", "none", "failing", "corrupt"}) {
        log.clear();
        start(mode.c_str());
        EXPECT_TRUE(log.contains(mode == "listing" ? "cache get - ok" : "cache get - failed")) << log.text();
        expectRandomRanges("Big.bin", big);
        EXPECT_EQ(readAll("a/plain"), small);
        EXPECT_EQ(readAll("a"), openFailed);
        EXPECT_EQ(readAll("missing"), openFailed);
        // One connection has to serve all the reads of a round. The log was cleared before the
        // start, so the count belongs to this mode alone.
        EXPECT_EQ(log.count("connecting {0}"), 1u) << log.text();
    }
}

TEST_F(HttpServer, AListingSavesTheQuestionAndNamesCannotChangeTheRequest) {
    start("listing");
    EXPECT_TRUE(FileHandle("big.BIN"));
    EXPECT_EQ(readRange(FileHandle("Big.bin"), 100, 100), big.substr(100, 100));
    EXPECT_EQ(readAll("a b\r\nc"), small);
    // Opening big.BIN adds no request, as the listing already answers it, and the later request
    // uses the spelling Big.bin. Range ends are inclusive: 100 bytes from 100 are 100-199. The
    // line break in the last name is sent as %0D%0A and so cannot begin a header of its own.
    EXPECT_EQ(folder.read("requests.log"), "HEAD /cgi-bin/dir_cache.cgi?/game/ files.test -\n"
                                           "GET /cgi-bin/dir_cache.cgi?/game/ files.test -\n"
                                           "GET /game/Big.bin files.test bytes=100-199\n"
                                           "GET /game/a%20b%0D%0Ac files.test -\n");

    // A line break in the host name makes opens fail, and so does the root below with its 1018 + 5
    // = 1023 characters.
    connect("host\r\nX: y");
    EXPECT_EQ(readAll("a/plain"), openFailed);
    connect(nullptr, std::string(1018, '/') + "game/");
    EXPECT_EQ(readAll("a/plain"), openFailed);
}

TEST_F(HttpServer, ABadAnswerFailsOnlyItsOwnRead) {
    struct Case {
        char const* name;
        size_t offset;
        bool succeeds;
        // Text that the log must contain; an empty one matches whatever was logged.
        char const* message;
    };
    // A server that ignores ranges sends the file from its start. That serves a read at offset 0,
    // but at 10 the bytes would belong to another place, so the answer 200 counts as a failure.
    Case const cases[] = {
        {"trickles", 10, true, ""},
        {"closes", 10, true, "closing tcp stream due server's wish"},
        {"old-version", 10, true, "closing tcp stream due server's wish"},
        {"retires", 10, true, "connecting {1}"},
        {"ignores-ranges", 0, true, ""},
        {"no-length", 10, true, "connecting {1}"},
        {"ignores-ranges", 10, false, "server returned non-ok result: HTTP/1.1 200 OK"},
        {"long-head", 10, false, "failed to get http headers"},
        {"many-lines", 10, false, "failed to get http headers"},
        {"too-short", 10, false, "failed to get data"},
        {"odd-length", 10, false, "failed to get data"},
        {"hangs-up", 10, false, "failed to get data"},
    };
    start("listing");
    for (Case const& test : cases) {
        log.clear();
        EXPECT_EQ(readRange(FileHandle(test.name), test.offset, 100),
                  test.succeeds ? small.substr(test.offset, 100) : readFailed)
            << test.name;
        // The same mount must still work after each bad answer. This read comes before the log is
        // checked, so a connection that it has to open counts too.
        EXPECT_EQ(readAll("a/plain"), small) << test.name;
        EXPECT_THAT(log.text(), testing::HasSubstr(test.message)) << test.name;
    }
}

TEST_F(HttpServer, OpensFailWithoutASizeOrAServer) {
    // With no listing the size must come from a HEAD request, so an answer without a length
    // already fails the open.
    start("none");
    EXPECT_EQ(readAll("no-length"), openFailed);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "without Content-Length field to request=HEAD /game/no-length"));

    server.reset();
    // Mounting succeeds even with the server gone; the loss shows at the first open. The TCP
    // driver, in contrast, is not even created.
    connect(nullptr);
    EXPECT_EQ(readAll("a/plain"), openFailed);
    EXPECT_TRUE(log.contains(ovs::MSG_WARNING, "failed to obtain connection with the server"));
}

class TcpServer : public FileServer {
protected:
    bool connect(char const* root, uint32_t chunkSize = 0, uint32_t nameMode = IgnoreCase) {
        DriverPtr driver;
        networking::createTurboClientDriver(driver, 2, address.c_str(), root, chunkSize, nameMode);
        return mount(driver);
    }
};

TEST_F(TcpServer, RangesEqualTheSource) {
    startServer("tcp", "listing");
    // A root of mere slashes stands for the whole tree, and with MatchCase the spelling big.bin
    // finds nothing.
    ASSERT_TRUE(connect("//", 0, MatchCase));
    expectRandomRanges("game/Big.bin", big);
    EXPECT_TRUE(readAll("game/Big.bin") == big);
    EXPECT_EQ(readAll("game/big.bin"), openFailed);
    EXPECT_EQ(readAll("game"), openFailed);

    // Backslashes, doubled slashes and another case are accepted in a root when the case is
    // ignored.
    ASSERT_TRUE(connect("\\GAME//a/"));
    EXPECT_EQ(readAll("Plain"), small);
}

TEST_F(TcpServer, AReadEndsOnlyWhenEveryByteHasComeOrTheLinkIsLost) {
    startServer("tcp", "listing");
    // The chunk size of 64 is well below the 250 bytes asked for, so the read cannot be served by
    // one chunk.
    ASSERT_TRUE(connect("game", 64));
    EXPECT_EQ(readRange(FileHandle("noisy"), 10, 250), small.substr(10, 250));

    // Opened while the link still stands, to show that its loss also fails handles from before. No
    // new link is made, so later opens fail as well.
    FileHandle const openedEarlier("a/plain");
    EXPECT_EQ(readAll("hangs-up"), readFailed);
    EXPECT_TRUE(log.contains("link to turboserver lost"));
    EXPECT_EQ(readRange(openedEarlier, 0, 1), readFailed);
    EXPECT_EQ(readAll("a/plain"), openFailed);
}

TEST_F(TcpServer, AFailedStartGivesNoDriver) {
    struct Case {
        char const* mode;
        char const* root;
        char const* message;
    };
    // In the first three cases the listing arrives but the root is no folder in it; in the last
    // two there is no usable listing.
    Case const cases[] = {
        {"listing", "game/x", "failed to find documentsRoot={game/x}, node {game} has no child with name=x"},
        {"listing", "game/noisy/x", "documentsRoot={game/noisy/x}, node {noisy} has no children"},
        {"listing", "game/noisy", "documentsRoot={game/noisy},final node is file, not a directory"},
        {"corrupt", "", "failed to retrieve dirinfo"},
        {"none", "", "failed to retrieve dirinfo"},
    };
    for (Case const& test : cases) {
        log.clear();
        startServer("tcp", test.mode);
        EXPECT_FALSE(connect(test.root));
        EXPECT_TRUE(log.contains(test.message)) << log.text();
    }
    // The address still names the stopped server, so now the connection itself fails.
    server.reset();
    EXPECT_FALSE(connect(nullptr));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "failed connect to turbo server"));
}

} // namespace
