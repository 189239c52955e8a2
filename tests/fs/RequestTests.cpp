/*
 * Checks how asynchronous reads claim, keep and release request slots, against a driver that
 * serves reads when a test tells it to. The fixture mounts ten bytes behind a single slot, so a
 * slot that stays taken shows up at once as a null result from the next readAsync. A test starts a
 * read, lets serveNext finish it on its own or another thread, then looks at the buffer, the
 * handler's calls and the active count.
 */
#include "fs/async/BackgroundRead.h"
#include "fs/async/Manager.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/files/FileChecks.h"
#include "tests/support/files/ManualDriver.h"
#include "tests/support/log/LogCapture.h"

#include <gmock/gmock.h>

namespace {

using namespace fs::async;
using testing::ElementsAre;

class Requests : public testing::Test {
protected:
    // The mount comes before the handle, so that "a.bin" is looked up while the driver is already
    // in place.
    Requests() {
        manager->mount(driver, "/");
        file = FileHandle("a.bin");
    }

    // Reads offsets 2 to 4, so the buffer becomes "234". It needs a free slot, because start() is
    // called on the result without a null check.
    Request* startRead(Handler* handler) {
        Request* const request = file->readAsync(2, 3, buffer, handler);
        request->start();
        return request;
    }

    // Declared first and so destroyed last, after the driver and file that are used through it.
    cstl::ScopedSingleton<Manager> manager{4u};
    cstl::RefPtr<support::ManualDriver> driver = cstl::makeRef<support::ManualDriver>("0123456789", 1);
    FileHandle file;
    support::LogCapture log;
    char buffer[16] = {};
};

// The callback must be set before a read completes, since calling an empty std::function throws.
struct CallbackHandler : Handler {
    void onComplete(File*, Request* request, uintptr_t) override { callback(request); }

    std::function<void(Request*)> callback;
};

TEST_F(Requests, BadReadsAreRefusedWithTheirReasonAndTakeNoSlot) {
    EXPECT_FALSE(file->readAsync(0, 1, nullptr, nullptr));
    EXPECT_FALSE(file->readAsync(0, 0, buffer, nullptr));
    EXPECT_FALSE(file->readAsync(8, 3, buffer, nullptr));
    // The offset plus 2 wraps to 1 in 32 bits, so a plain comparison of the sum with the file size
    // would let this read through.
    EXPECT_FALSE(file->readSync(0xFFFFFFFF, 2, buffer));
    EXPECT_THAT(log.texts(), ElementsAre("Request to null destionation failed", "Request failed: size is 0",
                                         "Request failed: out of bounds (footer)",
                                         "Request failed: out of bounds (footer)"));
    // Works only if none of the four refusals kept the single slot.
    startRead(nullptr)->remove();
}

TEST_F(Requests, ABackgroundReadGivesItsSlotBackBeforeItsOwnerLooks) {
    using State = BackgroundRead::State;
    BackgroundRead first;
    BackgroundRead second;
    ASSERT_TRUE(first.start(*file.get(), 2, 3, buffer));
    EXPECT_FALSE(second.start(*file.get(), 0, 1, buffer));
    EXPECT_EQ(first.poll(), State::InFlight);
    EXPECT_EQ(second.poll(), State::Idle);
    driver->serveNext();

    // Succeeds although first has not been polled since its read was served: completion alone
    // frees the slot.
    ASSERT_TRUE(second.start(*file.get(), 0, 1, buffer));
    driver->failsReads = true;
    driver->serveNext();
    EXPECT_EQ(file->getActiveRequests(), 0u);
    EXPECT_EQ(first.poll(), State::Done);
    EXPECT_EQ(second.poll(), State::Failed);
    EXPECT_STREQ(buffer, "234");

    ASSERT_TRUE(first.start(*file.get(), 0, 1, buffer));
    first.reset();
    // Nothing is left to serve, because reset() withdrew the queued read.
    EXPECT_FALSE(driver->serveNext());
    EXPECT_EQ(file->getActiveRequests(), 0u);
}

TEST_F(Requests, ABackgroundReadMayBeDroppedWhileAnotherThreadFinishesIt) {
    std::jthread const server([&](std::stop_token const& stop) {
        while (!stop.stop_requested()) {
            driver->serveNext();
        }
    });
    // Between 0 and 99 polls precede the destruction, which shifts it to before, during or after
    // the moment the server finishes the read.
    for (int round = 0; round < 2000; ++round) {
        auto read = std::make_unique<BackgroundRead>();
        ASSERT_TRUE(read->start(*file.get(), 2, 3, buffer));
        for (int polls = 0; polls < round % 100; ++polls) {
            read->poll();
        }
        read.reset();
        ASSERT_EQ(file->getActiveRequests(), 0u);
    }
    EXPECT_EQ(log.text(), "");
}

TEST_F(Requests, AReadHoldsItsSlotUntilItIsRemoved) {
    support::RecordingHandler handler;
    Request* const request = startRead(&handler);
    driver->serveNext();
    EXPECT_THAT(handler.calls, ElementsAre("start", "3", "complete"));
    EXPECT_STREQ(buffer, "234");
    EXPECT_FALSE(file->readAsync(0, 1, buffer, nullptr));
    EXPECT_EQ(file->getActiveRequests(), 1u);

    request->remove();
    EXPECT_EQ(file->getActiveRequests(), 0u);
    startRead(nullptr)->remove();
}

TEST_F(Requests, RemovingAQueuedReadCancelsItSilently) {
    support::RecordingHandler handler;
    startRead(&handler)->remove();
    EXPECT_FALSE(driver->serveNext());
    EXPECT_THAT(handler.calls, ElementsAre("start"));
}

TEST_F(Requests, AReadThatWasNeverStartedCannotBeRemoved) {
    file->readAsync(0, 1, buffer, nullptr)->remove();
    EXPECT_TRUE(log.contains(ovs::MSG_FATAL, "Failed to remove request, final state is: 2"));
    // The failed removal leaves the slot taken, so this read gets none.
    EXPECT_FALSE(file->readAsync(0, 1, buffer, nullptr));
}

TEST_F(Requests, TheAutoRemoveHandlerRemovesOnlyWhatSucceeds) {
    driver->servesAtOnce = true;
    // The read completes inside start() and its request is already removed on return, so the
    // returned pointer is left unused.
    startRead(&HandlerAutoRemove::autoRemoveHandler);
    EXPECT_EQ(file->getActiveRequests(), 0u);

    driver->failsReads = true;
    Request* const request = startRead(&HandlerAutoRemove::autoRemoveHandler);
    EXPECT_EQ(request->getState(), Request::State::Failed);
    EXPECT_TRUE(log.contains(ovs::MSG_FATAL, "Error reading file a.bin"));
    request->remove();
    EXPECT_EQ(support::readRange(file, 0, 1), support::readFailed);
}

TEST_F(Requests, RemovalFromAnotherThreadWaitsForTheHandlerToReturn) {
    std::atomic<bool> removing = false;
    std::atomic<bool> handlerReturned = false;
    CallbackHandler handler;
    handler.callback = [&](Request*) {
        EXPECT_TRUE(support::waitUntil([&] { return removing.load(); }));
        for (int i = 0; i < 200; ++i) {
            std::this_thread::yield(); // Gives a remover that does not wait every chance to overtake.
        }
        // Set as the callback's last step, so seeing it true after remove() proves that remove()
        // waited.
        handlerReturned = true;
    };
    Request* const request = startRead(&handler);
    std::jthread const worker([&] { driver->serveNext(); });

    // Done is visible while the handler still runs, so that state alone does not mean the request
    // can be let go.
    ASSERT_TRUE(support::waitUntil([&] { return request->getState() == Request::State::Done; }));
    removing = true;
    request->remove();
    EXPECT_TRUE(handlerReturned);
}

TEST_F(Requests, AHandlerMayRemoveItsRequestAndReuseTheSlot) {
    driver->servesAtOnce = true;
    int completions = 0;
    Request* last = nullptr;
    CallbackHandler handler;
    handler.callback = [&](Request* request) {
        // Calls nest, because each startRead completes before it returns. Storing the request on
        // entry leaves the innermost, third one in last once the calls unwind; that one was never
        // removed and still holds the slot.
        last = request;
        if (++completions < 3) {
            request->remove();
            startRead(&handler);
        }
    };
    startRead(&handler);
    EXPECT_EQ(completions, 3);
    std::jthread([&] { last->remove(); }).join();
    EXPECT_EQ(file->getActiveRequests(), 0u);
    EXPECT_EQ(log.text(), "");
}

} // namespace
