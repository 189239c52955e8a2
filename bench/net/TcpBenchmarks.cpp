/*
 * Measures how fast messages get through the framed TCP drivers and through plain sockets under
 * the same load. sendMessages builds a transport, sends a batch of 256 messages through it and
 * blocks until the shared BatchCounter has seen the batch's last byte. The receiving side feeds
 * the counter, so a timed batch covers delivery and not just the handing over to the kernel. A
 * transport needs only a constructor that takes the counter and a const send method.
 */
#include "net/core/drivers/PosixTcp.h"
#include "net/core/socketApi.h"
#include "tests/support/memory/AllocationCounter.h"
#include "thread/CountedCondition.h"

#include <benchmark/benchmark.h>

#include <netinet/in.h>
#include <thread>
#include <vector>

// Framed TCP beside bare sockets, on loopback and without delay. One thread sends messages of the given size
// and another receives them.
namespace {

using namespace net::core;

constexpr uint32_t loopback = 0x7F000001;
constexpr size_t batchSize = 256;

/// Signals each time a whole batch has arrived.
class BatchCounter {
public:
    explicit BatchCounter(size_t messageSize) : _batchBytes(messageSize * batchSize) {}

    // The total has to meet the batch size exactly. It does because the sender waits for one batch
    // before it starts the next, so no read mixes the bytes of two. With messages of 64 bytes the
    // post comes at 16,384 bytes, however the stream was cut into reads. The reset precedes the
    // post, since the sender may go on at once.
    void add(size_t bytes) {
        if ((_bytes += bytes) == _batchBytes) {
            _bytes = 0;
            _arrived.post();
        }
    }

    void wait() { _arrived.wait(); }

private:
    size_t const _batchBytes;
    size_t _bytes = 0;
    thread::CountedCondition _arrived;
};

class BareSockets {
public:
    explicit BareSockets(BatchCounter& counter) {
        int const listener = ::socket(AF_INET, SOCK_STREAM, 0);
        socketApi::bind(listener, 0);
        socketApi::listen(listener, 0);
        socketApi::setNoDelay(_sender);
        // One thread can connect before it accepts, because the kernel completes the handshake for
        // a listening socket.
        socketApi::connect(_sender, {loopback, socketApi::localAddress(listener).port});
        _reader = std::jthread([&counter, receiver = socketApi::accept(listener)] {
            std::byte buffer[65535];
            for (ssize_t size; (size = recv(receiver, buffer, sizeof(buffer), 0)) > 0;) {
                counter.add(static_cast<size_t>(size));
            }
            socketApi::socketclose(receiver);
        });
        socketApi::socketclose(listener);
    }

    // Closing the sender makes the reader's recv return 0, which ends its loop. The jthread's
    // destructor, run after this body, then joins it.
    ~BareSockets() { socketApi::socketclose(_sender); }

    void send(cstl::Bytes message) const { ::send(_sender, message.data(), message.size(), 0); }

private:
    int _sender = ::socket(AF_INET, SOCK_STREAM, 0);
    std::jthread _reader;
};

class FramedLinks final : IncomingLinksProcessor, IncomingPacketsProcessor {
public:
    explicit FramedLinks(BatchCounter& counter) : _counter(counter) {
        ext::LinksEmittingDriver* const emitter = _server->asLinksEmittingDriver();
        // The processor is registered before the client connects, so that the incoming link cannot
        // be missed.
        emitter->getIncomingLinksSource()->addProcessor(this);
        DriverPtr const client =
            _framed(drivers::createPosixTcpClient(true, 1, 0, 0, true, getDefaultPool()));
        _sender = client->asIPv4Driver()->connect(loopback, emitter->getLocalPort());
    }

    ~FramedLinks() override {
        _server->asLinksEmittingDriver()->getIncomingLinksSource()->removeProcessor(this);
        _receiver->removeProcessor(this);
    }

    void send(cstl::Bytes message) const { _sender->send(message); }

private:
    // Client and server get the same wrapper, as both ends must agree on how messages are
    // delimited within the stream.
    static DriverPtr _framed(DriverPtr const& driver) {
        return wrapForCapabilities(driver, kCapBoundaries, 1, getDefaultPool());
    }

    void onIncomingLink(IncomingLinksSource*, LinkPtr const& link) override {
        _receiver = link;
        link->addProcessor(this);
    }

    void onIncomingPackets(LinkPtr const&, cstl::Bytes message) override { _counter.add(message.size()); }

    BatchCounter& _counter;
    DriverPtr _server = _framed(drivers::createPosixTcpServer(true, 1, 0, 0, true, getDefaultPool()));
    LinkPtr _sender;
    LinkPtr _receiver;
};

template <class Transport>
void sendMessages(benchmark::State& state) {
    std::vector<std::byte> const message(static_cast<size_t>(state.range(0)));
    BatchCounter counter(message.size());
    // Declared after the counter and so destroyed before it, as the receiving side holds a
    // reference to the counter.
    Transport const transport(counter);
    auto const batch = [&] {
        for (size_t i = 0; i < batchSize; ++i) {
            transport.send(message);
        }
        counter.wait();
    };
    for (auto _ : state) {
        batch();
    }
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * batchSize * message.size()));

    // An extra batch outside the timed loop. If it made 512 allocations, the counter would show 2
    // per packet.
    support::AllocationCounter allocations;
    batch();
    state.counters["allocations/packet"] = static_cast<double>(allocations.count()) / batchSize;
}

BENCHMARK(sendMessages<FramedLinks>)->Name("net/tcp/framed")->Arg(64)->Arg(1024)->Arg(16384)->UseRealTime();
BENCHMARK(sendMessages<BareSockets>)->Name("net/tcp/bare")->Arg(64)->Arg(1024)->Arg(16384)->UseRealTime();

} // namespace
