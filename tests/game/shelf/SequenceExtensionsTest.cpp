#include "game/shelf/SequenceExtensions.h"

using namespace TolvanEngine::Extensions;
using Texts = std::vector<std::string>;
using Numbers = std::vector<int>;

static bool Even(int n) { return n % 2 == 0; }

TEST(SequenceExtensionsTest, Sequences) {
    struct Scored {
        const char* name;
        int score;
    };
    std::deque<Scored> scored{{"a", 3}, {"b", 5}, {"c", 5}, {"d", 3}};
    auto score = [](const Scored& s) { return s.score; };
    EXPECT_STREQ(MaxBy(scored, score).name, "c"); // of equals the later one
    EXPECT_STREQ(MinBy(scored, score).name, "d");
    EXPECT_THROW(MaxBy(Numbers(), Even), std::out_of_range);
    auto rising = [](int a, int b) { return a - b; };
    EXPECT_EQ(MaxOrDefault(Numbers{1, 3, 2}, rising), 1);
    EXPECT_EQ(MaxOrDefault(Numbers(), rising), 0);
    EXPECT_EQ(FindIndex(Numbers{1, 2}, Even), 1);
    EXPECT_EQ(FindIndex(Numbers{1}, Even), -1);

    Texts abc{"a", "b", "c"};
    EXPECT_EQ(ButFirst(abc), (Texts{"b", "c"}));
    EXPECT_EQ(ButLast(abc), (Texts{"a", "b"}));
    EXPECT_EQ(RotateLeft(abc), (Texts{"b", "c", "a"}));
    EXPECT_EQ(RotateRight(abc), (Texts{"c", "a", "b"}));
    EXPECT_TRUE(RotateLeft(Texts()).empty() && ButLast(Texts()).empty());
    EXPECT_EQ(ListToString(abc), "[a, b, c]");
    EXPECT_EQ(ListToString(Texts()), "[]");
    EXPECT_EQ(Dumped(abc), "a, b, c");
    EXPECT_EQ(TolvanEngine::Extensions::Format({1, 2, 255}), "{1,2,255,}");

    std::deque<int> queue{1, 2, 3, 4};
    Filter(queue, Even);
    EXPECT_EQ(queue, (std::deque{1, 3}));
    EXPECT_TRUE(Between(5, 5, 7));
    EXPECT_FALSE(StrictlyBetween(5, 5, 7));
    SafeInvoke(Action<int>(), 1);
}

TEST(SequenceExtensionsTest, Arrays) {
    namespace Array = ArrayExtensions;
    Texts abc{"a", "b", "c"};
    EXPECT_EQ(Array::Remove(abc, "d"), abc);
    EXPECT_EQ(Array::Remove(abc, "b"), (Texts{"a", "c"}));
    EXPECT_EQ(Array::Remove(Numbers{5, 6, 7}, 1), (Numbers{5, 7})); // a number is an index
    EXPECT_THROW(Array::Remove(abc, 3), std::out_of_range);
    EXPECT_THROW(Array::GetRandom(Texts()), std::invalid_argument);
    struct {
        void (*move)(Texts&, const std::string&);
        const char* what;
        Texts result;
    } cases[] = {
        {Array::MoveBack<std::string>, "b", {"b", "a", "c"}}, {Array::MoveBack<std::string>, "a", {"a", "b", "c"}},
        {Array::MoveForw<std::string>, "a", {"b", "a", "c"}}, {Array::MoveForw<std::string>, "c", {"a", "b", "c"}},
        {Array::MoveForw<std::string>, "x", {"a", "b", "c"}},
    };
    for (auto& c : cases) {
        Texts moved = abc;
        c.move(moved, c.what);
        EXPECT_EQ(moved, c.result) << c.what;
    }
    Array::Add(&abc, "d");
    EXPECT_EQ(abc.size(), 4u);
    Array::Clear(abc);
    EXPECT_EQ(abc, Texts(4));
}
