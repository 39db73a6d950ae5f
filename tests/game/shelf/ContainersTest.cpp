#include "game/shelf/CircularList.h"
#include "game/shelf/GCFreeEnumeratorFix.h"
#include "game/shelf/SimleCache.h"

using namespace TolvanEngine::DataStructures;

TEST(ContainersTest, ACacheAsksOnceForEachKey) {
    int asked = 0;
    SimleCache<std::string, size_t> lengths([&](const std::string& text) { return ++asked, text.size(); });
    EXPECT_EQ(lengths["four"] + lengths["four"], 8u);
    EXPECT_EQ(asked, 1);
    lengths.Remove("four");
    EXPECT_EQ(lengths["four"], 4u);
    EXPECT_EQ(asked, 2);
}

TEST(ContainersTest, AFullRingForgetsItsOldest) {
    CircularList<int> ring(3);
    for (int i : {1, 2, 3, 4}) ring.Add(i);
    EXPECT_EQ(ring.Count(), 3);
    EXPECT_EQ(ring.HeadIndex(), 1);
    EXPECT_EQ(std::vector({ring[0], ring[1], ring[2]}), (std::vector{2, 3, 4}));
    EXPECT_EQ(ring.GetArray(), (std::vector{4, 2, 3}));
    int sum = 0;
    for (int i : GCFreeEnumeratorFix::Each(ring.GetArray())) sum += i;
    EXPECT_EQ(sum, 9);
}
