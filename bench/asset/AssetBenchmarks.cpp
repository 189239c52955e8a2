#include "asset/AssetManager.h"
#include "cam/Camera.h"
#include "gfx/BuiltinShaders.h"
#include "gfx/System.h"
#include "sbf2/HdlImport.h"
#include "sbf2/LoaderFast.h"
#include "tests/support/assets/SliderAsset.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/memory/AllocationCounter.h"
#include "thread/Clock.h"
#include "tools/builder/sbf/SbfBuilder.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

namespace {

constexpr int entryCount = 200;
constexpr int64_t entryMicroseconds = 500;

/// Takes a fixed time for each entry, and counts those that end after the caller's deadline.
struct SlowImporter final : sbf2::HDL_IMPORT {
    SlowImporter() : HDL_IMPORT("Slow") {}

    bool OnLoadContent(sbf2::ImportContent const&) override {
        int64_t const end = timer::getMicroseconds() + entryMicroseconds;
        while (timer::getMicroseconds() < end) {
        }
        lateEntries += timer::getMicroseconds() > deadline;
        return true;
    }

    int64_t deadline = 0;
    int lateEntries = 0;
};

/// The argument is the budget of a call. The largest loads everything at once, and is the baseline.
void assetsSteppedLoading(benchmark::State& state) {
    auto const budget = static_cast<uint32_t>(state.range(0));
    support::DataFolder const data;
    builder::SbfBuilder bundle("/slow.sbf");
    for (int i = 0; i < entryCount; ++i) {
        bundle.addEntry({.typeName = "Slow"});
    }
    bundle.writeTo(data.path(""));

    SlowImporter importer;
    int mostLateEntries = 0;
    for (auto _ : state) {
        sbf2::SBF_LOADER_FAST loader;
        for (sbf2::SBF_RC status = loader.LoadPrimarySBF("/slow.sbf"); isUnderWay(status);) {
            importer.deadline = timer::getMicroseconds() + timer::millisecondsToTicks(budget);
            status = loader.ProcessYield(budget);
            mostLateEntries = std::max(mostLateEntries, std::exchange(importer.lateEntries, 0));
        }
    }
    state.counters["most entries past the budget"] = mostLateEntries;
}

BENCHMARK(assetsSteppedLoading)->Arg(2)->Arg(100000)->Unit(benchmark::kMillisecond)->UseRealTime();

void measureFrames(benchmark::State& state, bool isAnimated) {
    constexpr int assetCount = 32;
    support::DataFolder const data;
    data.write("slider", support::sliderAsset("/slider", {.isAnimated = isAnimated}));
    cstl::ScopedSingleton<asset::AssetManager> const manager;
    manager->load("/slider");
    std::unique_ptr<asset::AssetRef> const source(manager->getAsset("/slider"));
    std::vector<std::unique_ptr<asset::AssetRef>> crowd;
    for (int i = 0; i < assetCount; ++i) {
        manager->addToScene(crowd.emplace_back(source->clone()).get(), asset::SCENE_ID_SCENE, true);
    }
    cam::Camera camera;
    camera.lookAt({0, 0, 10}, math::vZero, math::vUnitY);

    auto const frame = [&] {
        manager->update(1.0f / 60);
        manager->render(&camera);
    };
    // The first frame compiles the shader, and the second is the one that is counted.
    frame();
    {
        support::AllocationCounter const allocations;
        frame();
        auto const count = static_cast<double>(allocations.count());
        state.counters["allocations"] = count;
    }
    for (auto _ : state) {
        frame();
    }
}

/// Updates and draws a full scene. The baseline, with the argument 0, has the same assets without animation.
void assetsFrame(benchmark::State& state) {
    setenv("OSP_HEADLESS", "1", 1);
    if (!gfx::System::init({.width = 64, .height = 64})) {
        std::abort();
    }
    gfx::registerBuiltinShaders();
    measureFrames(state, state.range(0) != 0);
    gfx::System::term();
}

BENCHMARK(assetsFrame)->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

} // namespace
