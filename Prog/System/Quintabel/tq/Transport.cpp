/*
 * Starts and ends the profiler's stream. `start` reads the command line, creates a pipe and calls
 * `beginStream`, which sets a mode on the pipe, writes the header and only then lets events in
 * through the recorder. `endStream` goes the opposite way: it shuts the events out, destroys the
 * mode and writes the end marker to the pipe. `stop` does this only if `start` has filled the pipe
 * slot.
 */
#include "tq/Transport.h"

#include "crt/CommandLine.h"
#include "crt/Output.h"
#include "thread/Clock.h"
#include "tq/BlockRingMode.h"
#include "tq/FilePipe.h"
#include "tq/LockedMode.h"
#include "tq/SlotRingMode.h"
#include "tq/StreamRecorder.h"
#include "tq/TcpServerPipe.h"
#include "trace/PlatformInfo.h"
#include "trace/Profile.h"
#include "trace/Sentinels.h"

namespace tq::transport {
namespace {

// Indexed by `ModeId`, so both must keep the same order: "-tq.mode=ai" is found at position 3,
// which is `ModeId::Ai`. `pipeNames` and `PipeId` are tied in the same way.
constexpr char const* modeNames[] = {"nop", "bif", "bi", "ai", "aa"};

enum class PipeId { NewFile, SameFile, TcpServer };
constexpr char const* pipeNames[] = {"nf", "sf", "ts"};

/// Static room for one object of any of the `Kinds`, which no static destructor touches.
template <class Base, class... Kinds>
class StaticSlot {
public:
    template <class Kind, class... Args>
    Base& create(Args&&... args) {
        // The slot must be empty, as an object still in it would be overwritten without being
        // destroyed.
        return *(_object = ::new (_storage) Kind(std::forward<Args>(args)...));
    }

    // Destroys through the base, so `Base` needs a virtual destructor. The slot must not be empty.
    void destroy() { std::destroy_at(std::exchange(_object, nullptr)); }
    bool isEmpty() const { return _object == nullptr; }

private:
    alignas(Kinds...) std::byte _storage[std::max({sizeof(Kinds)...})] = {};
    Base* _object = nullptr;
};

// Constant initialisation matters here: a constructor at run time would come after `start` and
// undo what it had set up.
constinit StaticSlot<Mode, LockedMode, SlotRingMode, BlockRingMode> modeSlot;
constinit StaticSlot<Pipe, FilePipe, TcpServerPipe> pipeSlot;
constinit StreamRecorder recorder;
constinit Pipe* tqPipe = nullptr;

Mode& createMode(ModeId mode, Pipe& pipe) {
    switch (mode) {
    case ModeId::Ai:
        return modeSlot.create<SlotRingMode>(pipe);
    case ModeId::Aa:
        return modeSlot.create<BlockRingMode>(pipe);
    // Bif and Bi share a class and differ only in the flag. Nop would land here too, but `start`
    // returns before that.
    default:
        return modeSlot.create<LockedMode>(pipe, /*flushesEachRecord=*/mode == ModeId::Bif);
    }
}

void writeStreamHeader(Pipe& pipe, uint8_t headerVariant) {
    constexpr uint8_t formatVersion = 6;
    constexpr uint8_t wordSize = 4;
    Fields header;
    header.bytes("qzTQRAW").fixed(formatVersion);
    header.string(getPlatformName()).string(getDeviceName()).string(getUserName());
    header.fixed(wordSize).fixed(wordSize).fixed(timer::getTicksFrequency()).fixed(timer::getTicks());
    header.fixed(headerVariant).fixed(headerVariant);
    header.forEachPiece([&](cstl::Bytes piece) { pipe.write(piece); });
    pipe.flush();
}

/// The choice that `argument` makes if it has the prefix; otherwise, and for an unknown value, `current`.
template <class Id>
Id parseEnumArg(std::string_view argument, char const* prefix, std::span<char const* const> names,
                Id current) {
    if (!argument.starts_with(prefix)) {
        return current;
    }
    // Reaches to the end of the argument, so `value.data()` ends where the argument's own string
    // does and can be printed with %s.
    std::string_view const value = argument.substr(std::strlen(prefix));
    if (auto const name = std::find(names.begin(), names.end(), value); name != names.end()) {
        return static_cast<Id>(name - names.begin());
    }
    crt::detail::output("tq.transport: invalid command-line argument value for %s: %s, defaulting to %s\n",
                        prefix, value.data(), names[static_cast<size_t>(current)]);
    return current;
}

} // namespace

void beginStream(ModeId modeId, Pipe& pipe) {
    tqPipe = &pipe;
    Mode& mode = createMode(modeId, pipe);
    // Goes to the pipe directly, so it has to be complete before the recorder opens, or records
    // could get in front of it.
    writeStreamHeader(pipe, mode.headerVariant());
    recorder.open(mode);
    // Must precede the naming of the thread, which goes through the installed recorder.
    Recorder::install(&recorder);
    profile::nameCurrentThread("tq-starter-thread");
    recorder.writeModuleInfo(0, 0, getModuleName(), getModuleUid());
}

void endStream() {
    recorder.writeStopMark(0, 0);
    recorder.writeThreadEnd();
    // Stops new events at their source. A thread that has already fetched the recorder may still
    // call it; `close` waits for such a thread or turns it away, and only then can the mode go.
    Recorder::install(nullptr);
    recorder.close();
    modeSlot.destroy();

    constexpr std::byte endMarker[2] = {};
    // Written once the mode is gone, so no record can follow it.
    tqPipe->write(endMarker);
    std::exchange(tqPipe, nullptr)->flush();
}

void start() {
    bool isWanted = false;
    ModeId mode = ModeId::Aa;
    PipeId pipe = PipeId::NewFile;
    for (unsigned index = 0; index < crt::getCommandLineArgCount(); ++index) {
        std::string_view const argument = crt::getCommandLineArg(index);
        isWanted |= argument.starts_with("-tq.") || argument.starts_with("-memmonitor");
        // The last valid value wins, and an invalid one keeps the choice made so far.
        mode = parseEnumArg(argument, "-tq.mode=", modeNames, mode);
        pipe = parseEnumArg(argument, "-tq.pipe=", pipeNames, pipe);
    }
    if (!isWanted || mode == ModeId::Nop) {
        return;
    }
    // With a TCP pipe this doesn't return until a tool has connected or the set-up has failed.
    beginStream(mode, pipe == PipeId::TcpServer ? pipeSlot.create<TcpServerPipe>()
                                                : pipeSlot.create<FilePipe>(pipe == PipeId::NewFile));
    crt::detail::output("tq subsystem initialized (mode %s)\n", modeNames[static_cast<size_t>(mode)]);
}

void stop() {
    if (!pipeSlot.isEmpty()) {
        endStream();
        // Comes after `endStream`, which still writes to the pipe.
        pipeSlot.destroy();
    }
}

} // namespace tq::transport
