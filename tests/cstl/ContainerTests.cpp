#include "cstl/ArrayRuntime.h"
#include "cstl/BidirectionalList.h"
#include "cstl/BitSet.h"
#include "cstl/ImageArrayPooled.h"
#include "cstl/PriorityQueuePooled.h"
#include "cstl/RingDequeFixed.h"
#include "cstl/RingDequePooled.h"
#include "cstl/SafeExclusiveBDList.h"
#include "cstl/VectorFixArray.h"
#include "mem/CreatePool.h"

#include <gtest/gtest.h>

#include <deque>
#include <random>

namespace {

using Values = std::vector<int>;

/// An element that shows, through the count of its shared token, whether every copy was destroyed.
struct Counted {
    static inline auto const token = std::make_shared<char>();
    static long alive() { return token.use_count() - 1; }

    Counted(int value = 0) : value(value) {}
    operator int() const { return value; }

    int value;
    std::shared_ptr<char> share = token;
};

Values valuesOf(auto const& container) {
    Values values;
    for (auto const& element : container) {
        values.push_back(element);
    }
    return values;
}

mem::PoolPtr smallPool() {
    mem::PoolPtr pool;
    mem::createBufferPool(pool, "test", 1024, mem::defaultPool(), false);
    return pool;
}

void checkVectorOfFour(auto& vector) {
    for (int value : {1, 2, 3}) {
        EXPECT_TRUE(vector.push_back(value));
    }
    EXPECT_TRUE(vector.insert(vector.begin() + 1, 9));
    EXPECT_FALSE(vector.push_back(5));
    EXPECT_FALSE(vector.insert(vector.begin(), 5));
    EXPECT_EQ(valuesOf(vector), Values({1, 9, 2, 3}));
    vector.eraseUnordered(vector.begin());
    EXPECT_EQ(*vector.erase(vector.begin() + 1), 2);
    vector.resize(7);
    EXPECT_EQ(valuesOf(vector), Values({3, 2, 0, 0}));
    EXPECT_EQ(Counted::alive(), 4);
}

TEST(BoundedVectors, DropWhatDoesNotFitAndDestroyWhatTheyHold) {
    {
        cstl::VectorFixArray<Counted, 4> fixed;
        checkVectorOfFour(fixed);
        auto const copy = fixed;
        EXPECT_EQ(valuesOf(copy), valuesOf(fixed));
    }
    {
        cstl::VectorFixNew<Counted> pooled;
        pooled.setCapacity(4);
        checkVectorOfFour(pooled);
    }
    EXPECT_EQ(Counted::alive(), 0);
}

TEST(ArrayPooled, ChangesCapacityAndPoolTogetherOrNotAtAll) {
    mem::PoolPtr const pool = smallPool();
    cstl::ArrayPooled<int> array;
    for (int value = 0; value < 10; ++value) {
        array.pushGrowing(value);
    }
    EXPECT_TRUE(array.setCapacity(array.capacity(), pool));
    EXPECT_FALSE(array.setCapacity(1000, pool));
    EXPECT_EQ(array.pool(), mem::defaultPool());
    EXPECT_EQ(array.size(), 10u);

    EXPECT_TRUE(array.setCapacity(4, pool));
    EXPECT_FALSE(array.setCapacity(0xFFFFFFFF));
    EXPECT_EQ(array.pool(), pool);
    EXPECT_EQ(valuesOf(array), Values({0, 1, 2, 3}));

    EXPECT_TRUE(array.setCapacity(0));
    EXPECT_TRUE(array.empty() && !array.data());
}

void checkAgainstDeque(auto& ring, std::deque<int>& model) {
    std::mt19937 random(1);
    for (int step = 0; step < 500; ++step) {
        bool const hasRoom = model.size() < ring.capacity();
        unsigned const choice = random() % 5;
        if (choice < 3) {
            ASSERT_EQ(choice == 0 ? ring.push_front(step) : ring.push_back(step), hasRoom);
            if (hasRoom) {
                model.insert(choice == 0 ? model.begin() : model.end(), step);
            }
        } else if (!model.empty()) {
            choice == 3 ? ring.pop_front() : ring.pop_back();
            choice == 3 ? model.pop_front() : model.pop_back();
        }
        ASSERT_EQ(valuesOf(ring), valuesOf(model));
        ASSERT_EQ(Counted::alive(), std::ssize(model));
    }
}

TEST(RingDeques, BehaveLikeABoundedDeque) {
    std::deque<int> model;
    {
        cstl::RingDequeFixed<Counted, 5, uint8_t> fixed;
        checkAgainstDeque(fixed, model);
    }
    model.clear();
    cstl::RingDequePooled<Counted> pooled;
    for (uint32_t capacity : {0, 7, 12, 3}) {
        pooled.setCapacity(capacity);
        model.resize(std::min<size_t>(model.size(), capacity));
        checkAgainstDeque(pooled, model);
    }
}

TEST(PriorityQueuePooled, YieldsWhatItKeptInOrder) {
    cstl::PriorityQueuePooled<int, std::greater<>> queue;
    queue.setCapacity(5);
    for (int value : {5, 2, 8, 2, 7, 1}) {
        EXPECT_EQ(queue.push(value), value != 1);
    }
    Values popped;
    for (; !queue.empty(); queue.pop()) {
        popped.push_back(queue.top());
    }
    EXPECT_EQ(popped, Values({2, 2, 5, 7, 8}));
}

TEST(BidirectionalList, TakesItsNodesFromItsPoolAndGivesThemBack) {
    mem::PoolPtr const pool = smallPool();
    uint32_t sizeWhenFull = 0;
    for (int round = 0; round < 2; ++round) {
        cstl::BidirectionalList<Counted> list(pool);
        list.push_back(2);
        list.push_front(1);
        list.emplace(list.push_back(4), 3);
        EXPECT_EQ(*list.erase(list.begin()), 2);
        EXPECT_TRUE(list.remove(4));
        EXPECT_EQ(valuesOf(list), Values({2, 3}));
        while (list.push_back(0) != list.end()) {
        }
        EXPECT_TRUE(list._Validator());
        EXPECT_EQ(std::exchange(sizeWhenFull, list.size()), round * list.size());
    }
    EXPECT_EQ(Counted::alive(), 0);
    EXPECT_TRUE(pool.isUnique());
}

struct SecondList;

struct Linked : cstl::ExclusiveBidirectionalList<Linked>::Item,
                cstl::ExclusiveBidirectionalList<Linked, SecondList>::Item,
                cstl::SafeExclusiveBDList<Linked>::Item {
    Linked(int value) : value(value) {}
    operator int() const { return value; }
    int value;
};

TEST(ExclusiveBidirectionalList, KeepsAnItemInSeveralListsAtOnce) {
    Linked items[] = {0, 1, 2};
    cstl::ExclusiveBidirectionalList<Linked> forwards;
    cstl::ExclusiveBidirectionalList<Linked, SecondList> backwards;
    for (Linked& item : items) {
        forwards.push_back(item);
        backwards.push_front(item);
    }
    EXPECT_EQ(forwards.erase(items[1]), &items[2]);
    forwards.erase(items[1]);
    EXPECT_EQ(forwards.size(), 2u);
    forwards.insertBefore(&items[0], items[1]);
    EXPECT_EQ(valuesOf(forwards), Values({1, 0, 2}));
    forwards.clear();
    EXPECT_FALSE(forwards.contains(items[2]));
    EXPECT_EQ(valuesOf(backwards), Values({2, 1, 0}));
}

TEST(SafeExclusiveBDList, WalksOnWhenItemsAreDestroyedOrMoved) {
    cstl::SafeExclusiveBDList<Linked> list;
    std::vector<std::unique_ptr<Linked>> items;
    for (int value = 0; value < 5; ++value) {
        list.push_back(*items.emplace_back(std::make_unique<Linked>(value)));
    }
    Values visited;
    for (Linked& item : list) {
        visited.push_back(item);
        if (item == 1) {
            items[1].reset();
            items[2].reset();
            list.push_back(*items[3]);
        }
    }
    EXPECT_EQ(visited, Values({0, 1, 4, 3}));
    EXPECT_EQ(list.size(), 3u);
}

TEST(OwningArrays, CopyAndFreeTheirElements) {
    {
        cstl::ArrayRuntime<Counted> array(2);
        array[1] = 7;
        auto copy = array;
        array.clear();
        EXPECT_EQ(valuesOf(copy), Values({0, 7}));

        cstl::ImageArrayPooled<Counted> pooled;
        EXPECT_TRUE(pooled.reset(3, smallPool()));
        EXPECT_FALSE(pooled.reset(1000, smallPool()));
        EXPECT_EQ(Counted::alive(), 5);
    }
    EXPECT_EQ(Counted::alive(), 0);
}

TEST(BitSet, CountsFromTheLeastSignificantBit) {
    cstl::BitSet bits(16);
    bits.setAll(true);
    bits[1] = false;
    bits.set(15, false);
    bits.set(16);
    cstl::BitSet const copy = bits;
    EXPECT_EQ(valuesOf(std::span(copy.bytes(), copy.byteCount())), Values({0xFD, 0x7F, 0xFF}));
    EXPECT_TRUE(copy[14] && !copy[15] && !copy[1000]);
}

} // namespace
