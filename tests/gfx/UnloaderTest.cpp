/*
 * Registers five resources that log their unload and reload calls in one string, then compares it
 * with the expected order of visits.
 */
#include "gfx/ResourceUnloader.h"

#include <gtest/gtest.h>

#include <functional>

using gfx::ResourceUnloader;

namespace {

struct Resource final : gfx::IUnloadableResource {
    Resource(char name, std::string& calls) : name(name), calls(calls) {
        ResourceUnloader::addResource(this);
    }
    ~Resource() { ResourceUnloader::removeResource(this); }

    int unload() override { return _note('-'); }
    int reload() override { return _note('+'); }

    int _note(char sign) {
        calls += {sign, name};
        return action();
    }

    char name;
    std::string& calls;
    std::function<int()> action = [] { return 0; };
};

TEST(ResourceUnloader, VisitsInOrderOnceAndSurvivesRemovalsDuringAPass) {
    std::string calls;
    Resource a('a', calls), b('b', calls), c('c', calls), d('d', calls), e('e', calls);
    // Runs in the middle of the pass: b is then skipped, and the destructors later remove a and b
    // a second time.
    a.action = [&] {
        ResourceUnloader::removeResource(&a);
        ResourceUnloader::removeResource(&b);
        return 0;
    };
    ResourceUnloader::reloadAll();
    ResourceUnloader::unloadAll();
    ResourceUnloader::unloadAll();
    EXPECT_TRUE(ResourceUnloader::isUnloaded());

    d.action = [] { return 1; };
    ResourceUnloader::reloadAll();
    // The first reload and the second unload add nothing, and the last reload stops at d, which
    // returns 1, before reaching e.
    EXPECT_EQ(calls, "-a-c-d-e+c+d");
}

} // namespace
