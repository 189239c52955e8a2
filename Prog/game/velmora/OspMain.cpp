#include "crt/Output.h"
#include "crt/Process.h"
#include "game/velmora/GameMain.h"
#include "platform/app/App.h"

#include <google/protobuf/stubs/common.h>

#include <clocale>
#include <unistd.h>

void crt::detail::programStartupHook() {
    printStartupBanner();
    acquireCoreComponents();
}

extern "C" int OspMain(int, char**) {
    crt::detail::output("    initial locale: %s\n", std::setlocale(LC_ALL, nullptr));
    crt::detail::output("    main thread id: [0x%08x]\n", static_cast<unsigned>(gettid()));
    crt::detail::outputSeparator();

    int const status = gm::gameMain();
    google::protobuf::ShutdownProtobufLibrary();
    return status;
}
