/*
 * Times finding a child by name under the root of the model tree, beside the same search in a
 * std::map. Both fill their container from one list of scattered names and then look the names up
 * in turn through a shared loop, which also reports the count for the complexity fit.
 */
#include "game/model/Manager.h"

#include <benchmark/benchmark.h>

#include <map>
#include <string>
#include <vector>

namespace {

std::vector<std::string> makeNames(int64_t count) {
    std::vector<std::string> names;
    for (int64_t index = 0; index < count; ++index) {
        // 7919 is odd and the counts are powers of two, so no name repeats: a count of 8 gives 0,
        // 7, 6, 5, 4, 3, 2, 1.
        names.push_back("node" + std::to_string(index * 7919 % count));
    }
    return names;
}

template <class Lookup>
void lookUpInTurn(benchmark::State& state, std::vector<std::string> const& names, Lookup lookup) {
    size_t next = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(lookup(names[next++ % names.size()].c_str()));
    }
    state.SetComplexityN(state.range(0));
}

void modelLookup(benchmark::State& state) {
    gmp::HandlerCollections collections;
    cstl::ScopedSingleton<model::Manager> manager(16 << 20, model::ManagerRole::TreeOnly);
    std::vector<std::string> const names = makeNames(state.range(0));
    for (std::string const& name : names) {
        model::getOrCreateSub<model::IntNode>(manager->getRoot(), name.c_str());
    }
    lookUpInTurn(state, names, [&](char const* name) { return manager->getRoot()->lookup(name); });
}

void modelLookupBaselineMap(benchmark::State& state) {
    std::vector<std::string> const names = makeNames(state.range(0));
    // std::less<> lets find take a string_view without building a std::string for each search.
    std::map<std::string, int, std::less<>> map;
    for (std::string const& name : names) {
        map[name] = 0;
    }
    lookUpInTurn(state, names, [&](char const* name) { return map.find(std::string_view(name)); });
}

BENCHMARK(modelLookup)->RangeMultiplier(8)->Range(8, 4096)->Complexity();
BENCHMARK(modelLookupBaselineMap)->RangeMultiplier(8)->Range(8, 4096)->Complexity();

} // namespace
