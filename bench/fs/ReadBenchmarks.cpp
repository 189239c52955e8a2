#include "fs/async/FileHandle.h"
#include "tests/support/files/MountedFolder.h"
#include "thread/CountedCondition.h"

#include <benchmark/benchmark.h>

#include <cstdio>

// A file that the system has cached, read front to back in blocks of 64 KB.
namespace {

using namespace fs::async;

constexpr uint32_t blockSize = 64 << 10;
constexpr uint32_t fileSize = 32 << 20;

std::string writeFile(support::TempFolder const& folder) {
    return folder.write("data.bin", std::string(fileSize, 'x'));
}

void FileRead_Fread(benchmark::State& state) {
    support::TempFolder const folder;
    std::FILE* const file = std::fopen(writeFile(folder).c_str(), "rb");
    std::vector<char> block(blockSize);
    for (auto _ : state) {
        std::rewind(file);
        while (std::fread(block.data(), blockSize, 1, file) == 1) {
        }
    }
    std::fclose(file);
    state.SetBytesProcessed(state.iterations() * fileSize);
}

/// Starts each read from the completion of the one before, as a streamer does.
class ChainedReader final : private Handler {
public:
    explicit ChainedReader(File& file) : _file(file) {}

    void readFile() {
        _startRead(0);
        _finished.wait();
        _last->remove();
    }

private:
    void _startRead(uint32_t offset) { _file.readAsync(offset, blockSize, _block.data(), this)->start(); }

    void onComplete(File*, Request* request, uintptr_t) override {
        uint32_t const next = request->getOffset() + blockSize;
        if (next == fileSize) {
            _last = request;
            _finished.post();
        } else {
            request->remove();
            _startRead(next);
        }
    }

    File& _file;
    std::vector<char> _block = std::vector<char>(blockSize);
    Request* _last = nullptr;
    thread::CountedCondition _finished;
};

void FileRead_AsyncChained(benchmark::State& state) {
    support::MountedFolder const folder;
    writeFile(folder);
    FileHandle const file("data.bin");
    ChainedReader reader(*file.get());
    for (auto _ : state) {
        reader.readFile();
    }
    state.SetBytesProcessed(state.iterations() * fileSize);
}

/// The reader starts the argument's number of requests, and sleeps until all of them are done.
void FileRead_AsyncBatches(benchmark::State& state) {
    struct BatchHandler final : Handler {
        void onComplete(File*, Request*, uintptr_t) override {
            if (--pending == 0) {
                finished.post();
            }
        }

        std::atomic<size_t> pending;
        thread::CountedCondition finished;
    } handler;

    std::vector<Request*> requests(state.range());
    support::MountedFolder const folder("/", static_cast<uint32_t>(requests.size()));
    writeFile(folder);
    FileHandle const file("data.bin");
    // Like the baseline, all reads go to one block; the worker carries them out one after the other.
    std::vector<char> block(blockSize);
    for (auto _ : state) {
        for (uint32_t offset = 0; offset < fileSize;) {
            handler.pending = requests.size();
            for (Request*& request : requests) {
                request = file->readAsync(offset, blockSize, block.data(), &handler);
                request->start();
                offset += blockSize;
            }
            handler.finished.wait();
            for (Request* const request : requests) {
                request->remove();
            }
        }
    }
    state.SetBytesProcessed(state.iterations() * fileSize);
}

BENCHMARK(FileRead_Fread)->UseRealTime();
BENCHMARK(FileRead_AsyncChained)->UseRealTime();
BENCHMARK(FileRead_AsyncBatches)->Arg(1)->Arg(16)->UseRealTime();

} // namespace
