#include "crt/CommandLine.h"
#include "crt/Output.h"
#include "mem/DefaultPool.h"
#include "mem/Malloc.h"
#include "trace/Sentinels.h"

#include <string>

// A whole program, to show what the runtime does before `main` and after it.

namespace {

using crt::detail::output;

std::string const madeBeforeMain(100, 'x');

void* volatile leakedBlock;

char const* poolState() {
    return ovs::detail::defaultPool ? "with" : "without";
}

} // namespace

void tq::transport::start() {
    output("transport starts %s the pool\n", poolState());
}

void tq::transport::stop() {
    // The libraries' static objects allocate and free at this stage.
    std::string const late(100, 'y');
    output("transport stops %s the pool, allocating %zu\n", poolState(), late.size());
}

int main() {
    output("main has %s\n", mem::defaultPool()->getName());
    if (crt::hasCommandLineFlag("leak-block")) {
        leakedBlock = ovsMalloc(123);
    }
    if (crt::hasCommandLineFlag("leak-handle")) {
        mem::PoolPtr::addRef(mem::defaultPool().get());
    }
    return 0;
}
