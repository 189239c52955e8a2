#include "tests/mem/library/ForeignLibrary.h"

#include <string>

namespace foreign {
namespace {

int volatile callCount = 0;

} // namespace

void allocateForItself() {
    int* volatile const number = new int;
    delete number;
    std::string text;
    text.reserve(100);
    text.append(1000, 'x');
    callCount = static_cast<int>(text.size());
}

void callBack(void (*callback)()) {
    callback();
    // Keeps this function on the stack during the call.
    callCount = callCount + 1;
}

} // namespace foreign
