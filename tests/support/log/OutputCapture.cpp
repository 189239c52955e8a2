/*
 * Sends debug output to a memory stream kept in file-level variables, because the sink is a lambda
 * without captures.
 */
#include "tests/support/log/OutputCapture.h"

#include <cstdio>
#include <cstdlib>

namespace support {
namespace {

FILE* stream = nullptr;
char* recorded = nullptr;
size_t recordedSize = 0;

} // namespace

OutputCapture::OutputCapture() {
    stream = open_memstream(&recorded, &recordedSize);
    _previous =
        crt::detail::setDebugOutputSink([](char const*, char const* text) { std::fputs(text, stream); });
}

OutputCapture::~OutputCapture() {
    crt::detail::setDebugOutputSink(_previous);
    std::fclose(stream);
    std::free(recorded);
}

std::string OutputCapture::text() const {
    // Another thread's output could otherwise move the buffer between the flush, which updates
    // pointer and size, and the copy.
    flockfile(stream);
    std::fflush(stream);
    std::string result(recorded, recordedSize);
    funlockfile(stream);
    return result;
}

} // namespace support
