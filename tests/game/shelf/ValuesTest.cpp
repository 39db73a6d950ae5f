#include "game/shelf/Encrypt.h"
#include "game/shelf/Extends.h"
#include "game/shelf/GameEventSys.h"
#include "game/shelf/ObservableValues.h"
#include "game/shelf/Ranges.h"
#include "game/shelf/StateMachine.h"

#include "engine/io/Codec.h"
#include "engine/object/Game.h"

#include <gtest/gtest.h>

#include <set>

using Texts = std::vector<std::string>;

namespace {

ENUMERATION(PayKind, int, Second = 1, First = 0);

TEST(ObservableValuesTest, WhoIsToldOfAChange) {
    BoundInt bound = 1;
    int calls = 0;
    bound.changed.Add([&](int value) { calls += value; });
    bound.SetValue(5);
    bound.SetValue(5);
    bound.SetValueWithoutCallbacks(7);
    EXPECT_EQ(calls, 10);
    EXPECT_EQ(bound + 1, 8);

    TolvanEngine::DataStructures::ObservedValue<std::string> name("a");
    Texts seen;
    name.OnValueChange.Add([&] { seen.push_back(name.Value()); });
    for (auto* value : {"a", "b", "b", "c"}) name.SetValue(value);
    EXPECT_EQ(seen, (Texts{"b", "c"}));
}

TEST(ObservableValuesTest, ChangesTravelToTheRoot) {
    using namespace TolvanEngine::ViewModels;
    struct Handler : IViewModelHandler {
        Texts& told;
        std::string name;
        Handler(Texts& told, std::string name) : told(told), name(std::move(name)) {}
        void OnChange() override { told.push_back(name); }
    };
    Texts told;
    auto root = std::make_shared<ViewModel>(), model = std::make_shared<ViewModel>(root);
    root->Subscribe(std::make_shared<Handler>(told, "root"));
    auto twice = std::make_shared<Handler>(told, "model");
    model->Subscribe(twice);
    model->Subscribe(twice);
    model->Unsubscribe(twice);
    model->SetDirty();
    root->SetDirty();
    EXPECT_EQ(told, (Texts{"model", "root", "root"}));
    EXPECT_EQ(root->version(), 2);
    engine::LogCapture log;
    model = nullptr;
    ViewModel::Dump();
    EXPECT_EQ(log.Count(engine::LogLevel::Information), 2);
}

// ---- frames

struct Command : IFrameCommand {
    Texts& done;
    std::string name;
    bool again;
    Command(Texts& done, std::string name, uint32_t frame = 0, bool again = false)
        : done(done), name(std::move(name)), again(again) {
        frameNum = frame;
    }
    void ExecCommand() override {
        done.push_back(name + std::to_string(FrameSynchr::Instance().CurFrameNum));
        if (again) FrameSynchr::Instance().PushFrameCommand(std::make_shared<Command>(done, name, 0, true));
    }
};

TEST(FrameSynchrTest, AloneItTakesAFrameForEachOfTheGame) {
    engine::Game game;
    auto& frames = FrameSynchr::Instance();
    EXPECT_EQ(frames.FrameDelta, 33u);
    Texts done;
    frames.PushFrameCommand(std::make_shared<Command>(done, "a", 0, true)); // each sends the next one
    frames.PushFrameCommand(std::make_shared<Command>(done, "b"));
    for (int i = 0; i < 3; ++i) {
        game.Step(0.05f);
        frames.UpdateFrame();
    }
    EXPECT_EQ(done, (Texts{"a1", "b1", "a2", "a3"}));
    EXPECT_EQ(frames.LogicFrameTick, 150u);
    frames.SetFrameSpeed(0);
    EXPECT_EQ(frames.FrameSpeed(), 1);
    frames.SetFrameSpeed(9);
    EXPECT_EQ(frames.FrameSpeed(), 8);
}

TEST(FrameSynchrTest, WithAServerItRunsUpToTheGrantedFrame) {
    engine::Game game;
    auto& frames = FrameSynchr::Instance();
    frames.StartSynchr();
    frames.SetSynchrRunning(true);
    Texts done;
    for (uint32_t frame : {2, 8, 3}) frames.PushFrameCommand(std::make_shared<Command>(done, "c", frame));
    frames.SetKeyFrameIndex(10);
    std::vector<uint32_t> reached;
    for (int i = 0; i < 12; ++i) {
        game.Step(0.2f);
        frames.UpdateFrame();
        reached.push_back(frames.CurFrameNum);
    }
    EXPECT_EQ(reached[0], 2u); // a quarter of what is missing at once
    EXPECT_EQ(reached.back(), 10u);
    EXPECT_GT(frames.EndBlockWaitNum, 0u);
    EXPECT_EQ(done, (Texts{"c2", "c8", "c8"})); // those behind one that isn't due wait, too
}

TEST(FrameRandomTest, TheSameForAll) {
    engine::Game game;
    FrameRandom::ResetSeed(12345);
    for (int drawn : {33807, 36785, 53658}) EXPECT_EQ(FrameRandom::Random(0), drawn);
    FrameRandom::ResetSeed(12345);
    for (int drawn : {7, 85, 58}) EXPECT_EQ(FrameRandom::Random(100), drawn);
}

// ---- events and states

TEST(GameEventSysTest, AtOnceAndInTheNextFrame) {
    engine::Game game;
    auto& events = GameEventSys<GameEventDef>::Instance();
    constexpr auto end = GameEventDef::Event_GameEnd;
    Texts told;
    RefAction<int> doubles = [&](int& n) { told.push_back(std::to_string(n)), n *= 2; };
    RefAction<int> twin = doubles;
    events.AddEventHandler(end, doubles);
    events.AddEventHandler(end, twin);
    events.AddEventHandler(end, Action<>([&] { told.push_back("never"); })); // of another type than the first
    int score = 3;
    events.SendEvent(end, score);
    events.SendEvent(end);
    EXPECT_EQ(score, 12);

    events.PostEvent(end, score);
    score = 0;
    events.RmvEventHandler(end, doubles);
    events.UpdateEvent();
    EXPECT_EQ(told, (Texts{"3", "6"}));
    FrameSynchr::Instance().UpdateFrame();
    events.UpdateEvent(); // with the handlers it had when it was posted
    EXPECT_EQ(told, (Texts{"3", "6", "12", "24"}));

    events.RmvEventHandler(end, doubles);
    events.AddEventHandler(end, Action<>([&] { told.push_back("now"); })); // the first one again decides
    events.SendEvent(end);
    EXPECT_EQ(told.back(), "now");
}

TEST(StateMachineTest, TheOldStateCountsUntilTheNewOneIsEntered) {
    StateMachine<char> machine;
    std::string log;
    auto note = [&](char what) {
        return [&log, &machine, what] { log += {what, machine.CurrentState().value_or('-'), ' '}; };
    };
    for (char id : {'A', 'B'}) machine.Add(id, note('e'), note('u'), note('l'));
    EXPECT_THROW(machine.Add('A', {}, {}, {}), std::invalid_argument);
    machine.Update();
    machine.SwitchTo('A');
    machine.SwitchTo('B');
    EXPECT_THROW(machine.SwitchTo('C'), std::out_of_range);
    machine.Update();
    machine.Shutdown();
    EXPECT_EQ(log, "e- lA eA uB lB ");
    EXPECT_FALSE(machine.CurrentState());
}

// ---- digests

TEST(EncryptTest, DigestsAndChecksums) {
    using namespace TolvanEngine;
    EXPECT_EQ(Encrypt::MD5HashString("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Encrypt::SHA1Key("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    for (std::string text : {"", "12345678", "ein längerer Text"})
        EXPECT_EQ(Encrypt::DeTripleDESC("key", Encrypt::TripleDESC("key", text)), text);
    EXPECT_EQ(Encrypt::TripleDESC("key", "12345678").size(), 24u);
    EXPECT_THROW(Encrypt::DeTripleDESC("key", "????"), std::invalid_argument);

    using engine::Hex;
    EXPECT_EQ(Hex(Utils::VerifierUtils::GetCrc32("123456789")), "cbf43926");
    EXPECT_EQ(Hex(Utils::VerifierUtils::GetFileCrc32("/no such file")), "00000000");
    EXPECT_EQ(Utils::VerifierUtils::GetFileCrc32(__FILE__).size(), 4u);
    Utils::Crc32 pieces, castagnoli(0x82F63B78);
    for (auto* piece : {"1234", "56789"}) pieces.HashCore(piece), castagnoli.HashCore(piece);
    EXPECT_EQ(Hex(pieces.HashFinal()), "cbf43926");
    EXPECT_EQ(Hex(castagnoli.HashFinal()), "e3069283");
}

TEST(EncryptTest, ValuesFromTexts) {
    using TolvanEngine::ParseUtility;
    EXPECT_EQ(ParseUtility::EnumGetValueOrFirst<PayKind>("Second"), PayKind::Second);
    for (auto* other : {"second", ""}) EXPECT_EQ(ParseUtility::EnumGetValueOrFirst<PayKind>(other), PayKind::First);
    int number = 0;
    EXPECT_TRUE(ParseUtility::TryParse("12", number));
    EXPECT_FALSE(ParseUtility::TryParse("x", number));
    EXPECT_EQ(number, 12);
    std::string text;
    EXPECT_TRUE(ParseUtility::TryParse(1.5f, text));
    EXPECT_EQ(text, "1.5");
    EXPECT_FALSE((ParseUtility::Is<std::string, Vector2>()));
}

// ---- ranges and bytes

TEST(Ranges, EndsCountAndChoicesFollowTheirWeights) {
    std::set<int> drawn;
    for (int i = 0; i < 200; ++i) drawn.insert(IntRange{2, 4}.GetRandomValue());
    EXPECT_EQ(drawn, (std::set{2, 3, 4}));
    EXPECT_EQ(FloatRange(1, 3).GetValue(2), 3);
    EXPECT_EQ(FloatRange(1, 3).GetValue(-1), 1);
    EXPECT_EQ(IntRange(0, 10).GetNormalisedValue(5), 0.5f);
    EXPECT_EQ(IntRange(0, 10).GetNormalisedValue(20), 1);
    EXPECT_EQ((Vector2Range{{0, 0}, {1, 5}}.Clamp({3, -1})), Vector2(1, 0));

    using Random = ExtRandom<std::string>;
    std::vector<std::string> list{"a", "b", "c"};
    for (int i = 0; i < 50; ++i) {
        EXPECT_EQ(Random::WeightedChoice(list, {0, 0, 5}), "c");
        EXPECT_EQ(Random::WeightedChoice(list, {0, 0, 0}), "a");
        EXPECT_TRUE(Random::Chance(3, 3));
        EXPECT_FALSE(Random::Chance(0, 3));
    }
    EXPECT_THROW(Random::Choice({}), std::out_of_range);
    EXPECT_EQ(Random::Shuffle(list).size(), 3u);
    EXPECT_EQ(list.size(), 3u);
    const std::vector<std::string> shuffled = Random::Shuffle(std::move(list));
    EXPECT_EQ(std::set(shuffled.begin(), shuffled.end()).size(), 3u);
    EXPECT_TRUE(list.empty());
}

TEST(Extends, OrderOfBytes) {
    using Tolvan::W5::Common::Extends;
    std::array<uint8_t, 9> bytes = {0xff, 0xc0, 0x20, 0, 0, 0, 0, 0, 1};
    EXPECT_EQ(Extends::ToBE(-2), (std::array<uint8_t, 4>{0xff, 0xff, 0xff, 0xfe}));
    EXPECT_EQ(Extends::ToBE(int64_t(258)), (std::array<uint8_t, 8>{0, 0, 0, 0, 0, 0, 1, 2}));
    EXPECT_EQ(Extends::ToLE(255, 3), (std::array<uint8_t, 4>{2, 1, 0, 0}));
    EXPECT_EQ(Extends::ToLE(int16_t(-2)), (std::array<uint8_t, 2>{0xfe, 0xff}));
    EXPECT_EQ(Extends::ToInt16(bytes, 0), -64);
    EXPECT_EQ(Extends::ToUInt16(bytes, 0), 0xffc0);
    EXPECT_EQ(Extends::ToInt32(bytes, 1), int32_t(0xc0200000));
    EXPECT_EQ(Extends::ToSingle(bytes, 1), -2.5f);
    EXPECT_EQ(Extends::ToDouble(bytes, 1), -8.000000000000002);
    EXPECT_EQ(Extends::ToUInt64(bytes, 1), 0xc020000000000001u);
    EXPECT_THROW(Extends::ToInt64(bytes, 2), std::out_of_range);
    EXPECT_THROW(Extends::ToInt16(bytes, SIZE_MAX), std::out_of_range);
}

} // namespace
