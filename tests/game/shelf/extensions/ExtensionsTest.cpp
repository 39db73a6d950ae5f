#include "game/shelf/extensions/ListExtensions.h"
#include "game/shelf/extensions/StringExtensions.h"
#include "game/shelf/extensions/TypeExtensions.h"

#include "engine/object/Game.h"

#include <gtest/gtest.h>

using namespace TolvanEngine::Extensions;
using Texts = std::vector<std::string>;
using Numbers = std::vector<int>;

static bool Even(int n) { return n % 2 == 0; }

TEST(ExtensionsTest, AListIsAStack) {
    engine::Game game;
    std::vector<Ref<SceneObject>> stack;
    for (auto* name : {"A", "B", "C"}) Push(stack, &SceneObject::Make(name));
    EXPECT_EQ(Peek(stack)->Name(), "C");
    EXPECT_EQ(Pop(stack)->Name(), "C");
    Push(stack, &SceneObject::Make("D"));
    EXPECT_EQ(FindByName(stack, "B"), stack[1]);
    EXPECT_EQ(ToStringFull(stack), "[ A, B, D ]");
    EXPECT_FALSE(FindByName(stack, "C"));
    DestroyNow(stack[0].get());
    EXPECT_FALSE(FindByName(stack, "A")); // one that is gone is skipped
    stack.clear();
    EXPECT_THROW(Peek(stack), std::out_of_range);
    EXPECT_THROW(Pop(stack), std::out_of_range);
}

TEST(ExtensionsTest, Lists) {
    EXPECT_EQ(Except({"a", "b", "a"}, Texts{"a"}), (Texts{"b", "a"}));
    EXPECT_TRUE(MatchesAnyOrder(Texts{"a", "a", "b"}, {"a", "b", "b"}));
    EXPECT_FALSE(Matches(std::vector{engine::New<int>(1)}, {engine::New<int>(1)})); // equal, but not the same
    EXPECT_EQ(GetRandom(Numbers()), 0);
    EXPECT_EQ(FirstOrDefault(Numbers{1, 4, 6}, Even), 4);
    EXPECT_TRUE(All(Numbers(), Even));

    Numbers list{7, 8, 9};
    Resize(list, 1, 5);
    EXPECT_EQ(list, Numbers{7});
    Resize(list, 3, 5);
    EXPECT_EQ(list, (Numbers{7, 5, 5}));
    AddRangeUnique(list, {5, 6, 6});
    EXPECT_EQ(list, (Numbers{7, 5, 5, 6}));
    RemoveAllBut(list, Even);
    EXPECT_EQ(list, Numbers{6});
    int sum = 0;
    ForEach(list, [&](const int& n) {
        if (n < 9) list.push_back(n + 1);
        sum += n; // even if the list has moved
    });
    EXPECT_EQ(list, (Numbers{6, 7, 8, 9}));
    EXPECT_EQ(sum, 30);
    EXPECT_THROW(Clear(list, [](int) { throw 1; }), int);
    EXPECT_EQ(list.size(), 4u);

    std::vector<Ptr<int>> shared;
    EXPECT_FALSE(GetSafe(shared, 5));
    EXPECT_EQ(shared.size(), 6u);
    EXPECT_EQ(*GetSafeNew(shared, 5), 0);
    EXPECT_TRUE(shared[5] && !shared[4]);
}

TEST(ExtensionsTest, AShuffleReachesEveryOrderEquallyOften) {
    OrderedMap<std::string, int> seen;
    for (int i = 0; i < 6000; ++i) ++seen[ToStringFull(GetShuffledCopy(Numbers{1, 2, 3}))];
    EXPECT_EQ(seen.size(), 6u);
    for (auto& [order, times] : seen) EXPECT_NEAR(times, 1000, 150) << order;
}

TEST(ExtensionsTest, Maps) {
    OrderedMap<int, int> items{{205, 1}, {101, 3}};
    EXPECT_EQ(FirstOrDefault(items), std::pair(205, 1));
    EXPECT_EQ(FirstOrDefault(items, [](auto& pair) { return pair.second > 5; }), std::pair(0, 0));
    EXPECT_EQ(ToStringFull(items), "{ 205=1, 101=3 }");
    EXPECT_EQ(ToFormattatedString(items), "205=1;101=3");
    EXPECT_EQ(ToStringFull(OrderedMap<int, int>()), "{}");
    EXPECT_EQ(ToFormattatedString(OrderedMap<int, int>()), "");
    TryAdd(items, 205, 9);
    EXPECT_EQ(GetValueOrDefault(items, 205), 1);
    AddOrReplace(items, 205, 9);
    EXPECT_EQ(GetValueOrDefault(items, 205), 9);
    EXPECT_EQ(GetValueOrDefault(items, 1, 7), 7);

    using Map = OrderedMap<std::string, int>;
    Map a{{"a", 1}};
    EXPECT_EQ(Merge(a, {Map{{"a", 1}, {"b", 2}}}), (Map{{"a", 1}, {"b", 2}}));
    EXPECT_THROW(Merge(a, {Map{{"a", 2}}}), std::invalid_argument);
}

TEST(ExtensionsTest, StringsOfTexts) {
    struct {
        std::string result, expected;
    } cases[] = {
        {AfterFirst("a/b/c", "/"), "b/c"},
        {BeforeFirst("a/b/c", "/"), "a"},
        {AfterLast("a/b/c", "/"), "c"},
        {BeforeLast("a/b/c", "/"), "a/b"},
        {AfterFirst("abc", "/") + BeforeFirst("abc", "/") + AfterLast("abc", "/") + BeforeLast("abc", "/"), ""},
        {StripPrefix("webview://x", "webview://"), "x"},
        {StripPrefix("x", "webview://"), "x"},
        {FastConcat("a", 5), "a5"},
        {FastConcat("a", "b", "", "d"), "abd"},
        {FastJoin({"a", "b"}, "-"), "ab-"},
        {ToCSV({"a", "", " b "}), "a, b"},
        {ToStringFull(ArrayFromCSV("a, ,b,,")), "[ a, , b ]"},
        {SplitCamelCase("camelCase"), "camel Case"},
        {SplitCamelCase("HTMLParser"), "HTML Parser"},
        {SplitCamelCase("größeAb"), "größe Ab"},
        {SplitCamelCase("étéÉté"), "été Été"},
        {SeparateCamelCase("playerName HTTP ", "_"), "player_Name HTTP"},
        {SeparateCamelCase("HTTP", "_"), "HTTP"},
        {ToSpacedCamelCase("maxHp"), "Max Hp"},
        {ToSpacedCamelCase("a B"), "A B"},
        {ToUnixLineEndings("a\r\nb\rc"), "a\nb\nc"},
        {WWWURI("/data/x"), "file:///data/x"},
        {WWWURI(WWWURI("/data/x")), "file:///data/x"},
        {MakeStackTraceShorter("one\n  two \nthree\nfour", 1, 2), "two\nthree"},
        {MakeStackTraceShorter("top\n at Log.Write\n at Unit.Hit in Unit.txt:5\n at Unit.Turn", "Log.", 1, 5),
         "Unit.Hit\nUnit.Turn"},
    };
    for (auto& c : cases) EXPECT_EQ(c.result, c.expected);

    EXPECT_EQ(PrefixMatch("abcd", "abxy"), 2);
    EXPECT_EQ(PrefixMatch("ab", "abc"), 2);
    EXPECT_EQ(Distance("book", "back"), 2);
    EXPECT_EQ(Distance("", "abc"), 3);
    EXPECT_EQ(Distance("kitten", "sitting"), 3);
    EXPECT_TRUE(IsUnderDirectory("C:\\data\\art\\x.png", "data\\art"));
    EXPECT_FALSE(IsUnderDirectory("/data/artwork/x.png", "data/art"));
    EXPECT_THROW(UppercaseFirst(""), std::out_of_range);
}

TEST(ExtensionsTest, Emails) {
    for (auto* good : {"ann@example.org", "A.b+c@x-y.example.ORG"}) EXPECT_TRUE(IsEmailValid(good)) << good;
    for (auto* bad : {"", "ann", "ann@org", "@example.org", "a..b@example.org", "ann@-x.org", "ann@x_y.org",
                      "a@b@c.org", "ann@example.org ", "ann@example..org"})
        EXPECT_FALSE(IsEmailValid(bad)) << bad;
}

TEST(ExtensionsTest, DatesMustHaveExactlyTheForm) {
    auto instant = engine::DateTime::Of(2024, 1, 31, 10, 5).ToLocal();
    EXPECT_EQ(ToDateTime("2024-01-31 18:05:00 +08:00"), instant);
    for (auto* text : {"2024-01-31", "2024-01-31 18:05:00", "2024-13-31 18:05:00 +08:00", ""})
        EXPECT_EQ(ToDateTime(text), engine::DateTime()) << text;
}

// ---- classes

namespace sample {

struct HidesOthers {
    int layer;
};
struct Counting {
    virtual ~Counting() = default;
};
struct Screen : Component, Counting {
    struct Part : Component {};
};
struct SmallScreen : Screen {};

} // namespace sample

CLASS(sample::Screen, Base<Component>, Implements<sample::Counting>, Marked<sample::HidesOthers{3}>);
CLASS(sample::SmallScreen, Base<sample::Screen>);

TEST(ExtensionsTest, ClassesInheritMarkersAndInterfaces) {
    auto& small = engine::ClassOf<sample::SmallScreen>();
    ASSERT_TRUE(GetAttribute<sample::HidesOthers>(small));
    EXPECT_EQ(GetAttribute<sample::HidesOthers>(small)->layer, 3);
    EXPECT_EQ(GetAttributes<sample::HidesOthers>(small).size(), 1u);
    EXPECT_FALSE(GetAttribute<sample::HidesOthers>(engine::ClassOf<Component>()));
    EXPECT_TRUE(ImplementsInterface<sample::Counting>(small));
    EXPECT_FALSE(ImplementsInterface<sample::Counting>(engine::ClassOf<Component>()));
    EXPECT_EQ(GetCecilFullname(engine::ClassOf<sample::Screen::Part>()), "sample.Screen/Part");
}
