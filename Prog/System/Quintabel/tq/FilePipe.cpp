#include "tq/FilePipe.h"

#include "crt/Output.h"
#include "trace/PlatformInfo.h"

#include <ctime>

namespace tq::transport {
namespace {

constexpr bool isFitForFileName(std::string_view text) {
    return text.find_first_not_of(
               "0123456789qwertyuiopasdfghjklzxcvbnmQWERTYUIOPASDFGHJKLZXCVBNM(){}[]:-+~.,=_ ") == text.npos;
}

static_assert(isFitForFileName(getDeviceName()) && isFitForFileName(getUserName()));

} // namespace

FilePipe::FilePipe(bool isTimeStamped) {
    char stamp[32] = "";
    std::time_t const now = std::time(nullptr);
    if (std::tm local; isTimeStamped && localtime_r(&now, &local)) {
        std::strftime(stamp, sizeof(stamp), "[%Y-%m-%d+%H-%M-%S]", &local);
    }
    char name[256];
    std::snprintf(name, sizeof(name), "%s(%s){%s}.tqraw", stamp, getDeviceName(), getUserName());
    _file = std::fopen(name, "wbe");
    if (!_file) {
        crt::detail::output("tq.transport: cannot create the capture file %s\n", name);
    }
}

FilePipe::~FilePipe() {
    if (_file) {
        std::fclose(_file);
    }
}

void FilePipe::write(cstl::Bytes bytes) {
    if (_file) {
        std::fwrite(bytes.data(), 1, bytes.size(), _file);
    }
}

void FilePipe::flush() {
    if (_file) {
        std::fflush(_file);
    }
}

} // namespace tq::transport
