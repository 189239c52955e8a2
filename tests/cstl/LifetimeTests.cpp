#include "cstl/DeferredDeletion.h"
#include "cstl/Singleton.h"
#include "cstl/WeakHandle.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

namespace {

using cstl::WeakHandle;

TEST(WeakHandle, DiesExactlyWhenItsAddressLiesInTheDestroyedBlock) {
    // Larger than the table's reach, so that distant addresses share buckets.
    std::vector<char> memory(3 << 20);
    size_t const start = 1000;
    for (size_t size : {1, 64, 200, 2 << 20}) {
        size_t const offsets[] = {
            0, start - 1, start, start, start + size - 1, start + size, start + (1 << 19)};
        WeakHandle handles[std::size(offsets)];
        for (size_t i = 0; i < std::size(offsets); ++i) {
            handles[i].watch(&memory[offsets[i]]);
        }
        cstl::notifyDestroyed(&memory[start], size);
        for (size_t i = 0; i < std::size(offsets); ++i) {
            bool const isInside = offsets[i] >= start && offsets[i] < start + size;
            EXPECT_EQ(handles[i].get(), isInside ? nullptr : &memory[offsets[i]])
                << size << " " << offsets[i];
        }
    }
}

TEST(WeakHandle, FollowsItsOwnerAndLeavesOtherHandlesAlone) {
    int owner = 0;
    int part = 0;
    WeakHandle first(&owner);
    auto middle = std::make_unique<WeakHandle>(&owner);
    WeakHandle last;
    last.watch(&part, &owner);
    middle.reset();
    EXPECT_EQ(first.get(), &owner);
    EXPECT_EQ(last.get(), &part);

    cstl::notifyDestroyed(&owner);
    WeakHandle const successor(&owner);
    EXPECT_EQ(first.get(), nullptr);
    EXPECT_EQ(last.get(), nullptr);
    EXPECT_EQ(successor.get(), &owner);
}

struct Target : cstl::HandleTarget<Target> {
    virtual ~Target() = default;
    int member = 0;
};

TEST(WeakHandle, TargetsMayDieOnAnotherThread) {
    std::vector<std::unique_ptr<Target>> targets(500);
    std::vector<cstl::WeakPtr<int>> kept;
    std::vector<cstl::WeakPtr<Target>> dropped;
    for (auto& target : targets) {
        target = std::make_unique<Target>();
        kept.emplace_back(&target->member);
        dropped.emplace_back(target.get());
    }
    ASSERT_TRUE(kept.front());
    std::thread destroyer([&] { targets.clear(); });
    dropped.clear();
    destroyer.join();
    EXPECT_TRUE(std::ranges::none_of(kept, [](auto const& pointer) { return bool(pointer); }));
}

TEST(Singleton, ExistsOnlyBetweenCreationAndDestruction) {
    using Holder = cstl::Singleton<std::string>;
    cstl::WeakPtr<std::string> handle;
    {
        cstl::ScopedSingleton<std::string> const scope("first");
        handle = Holder::createInstance("second");
        EXPECT_EQ(*handle.get(), "first");
    }
    EXPECT_EQ(Holder::instance(), nullptr);
    EXPECT_FALSE(handle);
}

struct Effect : cstl::DeferredDeletion {
    explicit Effect(int& deletions) : deletions(deletions) {}

    ~Effect() override {
        UseScope const lastCallback(*this);
        requestDeletion();
        ++deletions;
    }

    int& deletions;
};

TEST(DeferredDeletion, DeletesOnceAsSoonAsTheObjectIsIdle) {
    int deletions = 0;
    (new Effect(deletions))->requestDeletion();
    EXPECT_EQ(deletions, 1);

    auto* const effect = new Effect(deletions);
    {
        Effect::UseScope const outer(*effect);
        {
            Effect::UseScope const inner(*effect);
            effect->requestDeletion();
            effect->requestDeletion();
        }
        EXPECT_EQ(deletions, 1);
    }
    EXPECT_EQ(deletions, 2);
}

} // namespace
