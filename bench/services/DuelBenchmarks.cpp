/*
 * Times how long a short message takes to reach an opponent and come back by way of a proxy script
 * in Python. In the bare version two BarePlayers speak the proxy's framing themselves, and a
 * thread echoes for the second one. In the other version two whole games run a Lua script side by
 * side, and the figures are read from what the first one prints. Both register under the names
 * ping and pong.
 */
#include "net/core/socketApi.h"
#include "tests/support/game/GameRun.h"
#include "tests/support/python_peer/PythonPeer.h"

#include <benchmark/benchmark.h>

#include <future>
#include <netinet/in.h>
#include <thread>

// A duel message's way to the opponent and back, through the stand-in proxy: between two unpaced games, and
// between two bare sockets.
namespace {

using namespace net::core;

constexpr char const* proxyScript = "tests/support/peers/traffic_proxy.py";

class BarePlayer {
public:
    BarePlayer(uint16_t port, std::string const& me, std::string const& opponent) {
        socketApi::setNoDelay(_socket);
        socketApi::connect(_socket, {INADDR_LOOPBACK, port});
        send("create", me, opponent);
    }
    ~BarePlayer() { socketApi::socketclose(_socket); }

    /// A wrapper around a message of two short texts.
    void send(std::string const& kind, std::string const& first, std::string const& second) const {
        std::string const wrapper = _twoFields(kind, _twoFields(first, second));
        // Two bytes precede the wrapper: a zero and its length, so a wrapper must stay within 255
        // bytes. For "senddata", "ping" and 30 letters the inner part is 2 + 4 + 2 + 30 = 38
        // bytes, the wrapper 2 + 8 + 2 + 38 = 50 and the frame 52.
        std::string const frame = std::string{'\0', static_cast<char>(wrapper.size())} + wrapper;
        ::send(_socket, frame.data(), frame.size(), MSG_NOSIGNAL);
    }

    /// Reads one short frame; false at the end of the connection.
    bool receive() const {
        unsigned char bytes[256];
        // MSG_WAITALL is needed because a stream may deliver a frame in pieces. The second byte is
        // the length, at most 255, so the body fits the buffer. An empty body also gives false.
        return recv(_socket, bytes, 2, MSG_WAITALL) == 2 && recv(_socket, bytes, bytes[1], MSG_WAITALL) > 0;
    }

    void hangUp() const { socketApi::shutdown(_socket); }

private:
    static std::string _twoFields(std::string const& first, std::string const& second) {
        return std::string{'\x0A', static_cast<char>(first.size())} + first +
               std::string{'\x12', static_cast<char>(second.size())} + second;
    }

    int const _socket = ::socket(AF_INET, SOCK_STREAM, 0);
};

void DuelRoundTrip_BareSockets(benchmark::State& state) {
    support::PythonPeer proxy(proxyScript);
    uint16_t const port = proxy.readPort();
    BarePlayer const ping(port, "ping", "pong");
    BarePlayer const pong(port, "pong", "ping");
    // Each player takes one frame off its connection before the timing, so that the loop starts
    // with its own echoes.
    ping.receive();
    pong.receive();

    std::string const call(30, 'x');
    std::jthread const echo([&] {
        while (pong.receive()) {
            pong.send("senddata", "pong", call);
        }
    });
    for (auto _ : state) {
        ping.send("senddata", "ping", call);
        ping.receive();
    }
    // Ends the receive that the echo thread is blocked in. Otherwise the jthread, which is joined
    // before the players are destroyed, would never finish.
    pong.hangUp();
}
BENCHMARK(DuelRoundTrip_BareSockets)->UseRealTime()->Unit(benchmark::kMicrosecond);

struct Microseconds {
    double roundTrip = 0;
    double frame = 0;
};

// Runs one game to its end and returns the means it printed. Both stay 0 if the script fails,
// which the caller takes as the sign of failure.
Microseconds play(uint16_t port, char const* me) {
    support::GameRun game;
    game.setParameter("port", port);
    game.setParameter("me", me);
    Microseconds mean;
    if (game.runScript("bench/services/RoundTrip.lua")) {
        std::string const output = game.output();
        // The first conversion skips the word MICROSECONDS itself, and the next two read the
        // numbers after it.
        std::sscanf(&output[output.find("MICROSECONDS")], "%*s %lf %lf", &mean.roundTrip, &mean.frame);
    }
    return mean;
}

void DuelRoundTrip_TwoGames(benchmark::State& state) {
    support::PythonPeer proxy(proxyScript);
    uint16_t const port = proxy.readPort();
    for (auto _ : state) {
        // The opponent needs a thread of its own, as play blocks until its game is over and the
        // two have to run at the same time.
        auto opponent = std::async(std::launch::async, play, port, "pong");
        Microseconds const ping = play(port, "ping");
        if (ping.roundTrip == 0) {
            state.SkipWithError("the game has failed");
            break;
        }
        // The benchmark expects seconds: 250 microseconds become 0.00025.
        state.SetIterationTime(ping.roundTrip * 1e-6);
        state.counters["both_frames_us"] = ping.frame + opponent.get().frame;
    }
}
BENCHMARK(DuelRoundTrip_TwoGames)->UseManualTime()->Iterations(1)->Unit(benchmark::kMicrosecond);

} // namespace
