/*
 * Drives a counted component through its first and last use, a failed start, late configuration,
 * circular use and two threads, and then a list of start and stop steps. Constructors and
 * destructors append to one shared history string, so the tests compare the order of events as
 * text. The captured debugger output shows what was reported.
 */
#include "crt/Component.h"

#include "crt/ext/InitTerm.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/log/OutputCapture.h"

#include <gmock/gmock.h>

#include <thread>

using namespace crt::ext;
using testing::HasSubstr;

namespace {

std::string history;

struct DeviceSettings {
    bool works = true;
    bool needsItself = false;
};

class Device : public crt::ConfigurableComponent<Device, DeviceSettings> {
public:
    static constexpr char const* componentName = "Device";

    explicit Device(crt::InitStatus& status) {
        history += "+device";
        // With needsItself the constructor asks for the component it is still building. That
        // request yields nothing, so setSucceeded() is not reached and the start fails.
        if (configuration().works && (!configuration().needsItself || componentAcquire())) {
            status.setSucceeded();
        }
    }
    ~Device() { history += "-device"; }
};

struct Service {
    explicit Service(char const* name) { history += name; }
    ~Service() { history += "-service"; }
};

class Component : public testing::Test {
protected:
    Component() {
        // The history and the configuration outlive a test, so both are reset before the next one.
        history.clear();
        Device::configure({});
    }

    support::OutputCapture output;
};

} // namespace

TEST_F(Component, LivesFromTheFirstUseToTheLast) {
    Device* device = Device::componentInit();
    EXPECT_EQ(Device::componentInit(), device);
    cstl::WeakPtr<Device> const handle = device;
    // Two starts need two stops, so the device is still there after this one.
    Device::componentTerm();
    EXPECT_EQ(Device::instance(), device);
    crt::detail::ComponentHolderBase::reportLiveComponents();
    EXPECT_THAT(output.text(), HasSubstr("..component name: Device"));

    Device::componentTerm();
    // One stop too many must neither bring the count below 0 nor destroy the device twice.
    Device::componentTerm();
    EXPECT_EQ(history, "+device-device");
    EXPECT_EQ(Device::componentUseCount(), 0);
    EXPECT_FALSE(handle);
}

TEST_F(Component, AFailedStartIsUndoneAndReported) {
    Device::configure({.works = false});
    EXPECT_EQ(Device::componentInit(), nullptr);
    EXPECT_EQ(Device::componentUseCount(), 0);
    EXPECT_EQ(history, "+device-device");
    EXPECT_THAT(output.text(), HasSubstr("Warning: component initialization failed"));
    EXPECT_THAT(output.text(), HasSubstr("Fatal error: initialization failed, program aborted"));
}

TEST_F(Component, ReportsLateConfigurationAndCircularUse) {
    {
        crt::ComponentUse<Device> device;
        // This comes too late for the living device and is reported, but the next start, after the
        // scope ends, does use it.
        Device::configure({.needsItself = true});
        EXPECT_THAT(output.text(), HasSubstr("configuration of already inited component"));
    }
    EXPECT_EQ(Device::componentAcquire(), nullptr);
    EXPECT_THAT(output.text(), HasSubstr("circular references are disabled"));
}

TEST_F(Component, IsStartedAndStoppedFromSeveralThreads) {
    auto const use = [] {
        for (int i = 0; i < 500; ++i) {
            crt::ComponentUse<Device> device;
            ASSERT_TRUE(device);
        }
    };
    std::thread other(use);
    use();
    other.join();
    EXPECT_FALSE(Device::isActive());
    // Two starts in a row would mean that two devices had existed at once.
    EXPECT_THAT(history, testing::Not(HasSubstr("+device+device")));
}

TEST_F(Component, AListStopsAtItsFirstFailureAndUndoesOnlyWhatItStarted) {
    support::LogCapture log;
    InitTermController steps;
    steps.add("service", SingletonInit<Service>("+service"));
    steps.add("functions", FunctionsInit([] { history += "+functions"; }, [] { history += "-functions"; }));
    steps.add("broken", FunctionsInit([](int code) { return code == 0; }, [] { history += "-broken"; }, 1));
    steps.add("device", ComponentInit<Device>());

    // This use starts the device before the list runs, hence "+device" comes first. The list fails
    // at "broken", whose start gets code 1 and returns false, so it never reaches its own device
    // step. The device must survive the undoing, and no "-device" may appear.
    crt::ComponentUse<Device> otherUser;
    EXPECT_FALSE(steps.init());
    // After a failed init() there is nothing left to stop, so this adds nothing to the history.
    steps.term();
    EXPECT_EQ(history, "+device+service+functions-functions-service");
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "broken"));
}
