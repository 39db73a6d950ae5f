// Dialogues, pages of help, the movie, the guide's conditions and the clips of cutscenes, each by itself.
#include "tests/game/ui/GameScreens.h"

#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/cutscene/Cutscene.h"
#include "engine/io/Preferences.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/sound/SoundSource.h"
#include "game/config/rows/StoryRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/story/cutscene/OpeningCutScene.h"
#include "game/story/cutscene/PlaySpineAnimationClip.h"
#include "game/story/dialogue/DialogMono.h"
#include "game/story/guide/GuideCheck.h"
#include "game/story/guide/TutorialMono.h"
#include "game/story/movie/VideoPlayerPanelMono.h"
#include "game/story/sound/SoundManager.h"

using namespace Tolvan::W5::Common;

struct Story : GameScreens {
    engine::LogCapture log;
    int ends = 0;

    Ref<DialogMono> Talk(int line) {
        tol.Dialog(line, [this] { ++ends; });
        game.Run(0.2f);
        return Screen<DialogMono>("DialogPanel");
    }
    Ref<TutorialMono> Pages(const std::string& id) {
        auto pages = Open<TutorialMono>("TutorialPanel");
        pages->DemandOpen(id);
        pages->SetCloseAct([this] { ++ends; });
        game.Run(0.2f);
        return pages;
    }
    void Movie(const std::string& name, bool skipAtOnce = false) {
        GUIScreenManager::ShowScreen("VideoPlayerPanel", [=, this](Ref<GUIScreen> screen) {
            auto& panel = dynamic_cast<VideoPlayerPanelMono&>(*screen);
            panel.movie = name;
            if (skipAtOnce) panel.OnClickSkip();
            panel.OnExit = [this] { ++ends; };
        });
        game.Run(0.5f);
    }
};

TEST_F(Story, ATapLeadsOnOnlyOnceTheTextIsThere) {
    DataCenter::Instance()->User->Name = "Robin";
    auto talk = Talk(26000003);
    player.Tap("DialogPanel");
    EXPECT_EQ(talk->m_dialogId, 26000003);
    const auto odo = talk->m_spine_role[1];
    EXPECT_EQ(odo->order, 314) << "the speaker stands before the masks";
    game.Run(3);
    player.Tap("DialogPanel");
    EXPECT_EQ(talk->m_spine_role[1], odo);
    EXPECT_EQ(odo->order, 302);
    game.Run(3);
    player.Tap("DialogPanel");
    EXPECT_EQ(player.Text("lbl_name3"), "Robin");
    game.Run(3);
    talk->OnClickNext();
    talk->OnClickNext(); // before it has closed
    game.Run(0.3f);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(talk);
}

TEST_F(Story, AutomaticReadingWaitsForTextAndVoices) {
    auto& line = *tol.GetExcelData<DialogData>(26000002);
    for (bool longVoices : {false, true}) {
        line.soundIDs = longVoices ? "86973002|86973004|86973002|86973004|86973002" : "86973001";
        auto talk = Talk(line.id);
        ASSERT_TRUE(player.Tap("btn_autoPlay")) << player.Why();
        ASSERT_TRUE(player.WaitUntil([&] { return longVoices ? talk->m_playEnd : talk->m_playAudioEnd; }));
        ASSERT_FALSE(longVoices && talk->m_playAudioEnd);
        ASSERT_TRUE(player.WaitUntil([&] { return talk->m_playEnd && talk->m_playAudioEnd; }));
        game.Run(0.9f);
        EXPECT_EQ(talk->m_dialogId, line.id);
        game.Run(0.2f);
        EXPECT_EQ(talk->m_dialogId, line.nextId);
        player.Tap("DialogPanel/btn_skip");
        game.Run(0.3f);
    }
    EXPECT_EQ(ends, 2);
}

TEST_F(Story, WhatALineLacksCostsALineOfTheLog) {
    auto& line = *tol.GetExcelData<DialogData>(26000002);
    line.act1 = "no_such_act", line.model2 = "no_such_figure", line.soundIDs = "86973001|86973999";
    auto talk = Talk(line.id);
    game.Run(3);
    for (const char* name : {"no_such_act", "no_such_figure", "86973999"}) EXPECT_TRUE(log.Contains(name)) << name;
    EXPECT_EQ(player.Text("lbl_content1"), line.DescribeByWord());
    ASSERT_TRUE(player.Tap("DialogPanel")) << player.Why();
    EXPECT_EQ(talk->m_dialogId, line.nextId);
}

TEST_F(Story, PagesOfALinkCloseOnlyAfterTheLast) {
    auto pages = Pages("59000005");
    EXPECT_EQ(player.FindAll("pt").size(), 2u);
    EXPECT_EQ(player.Sprite("spr_tuspr"), "help_parts");
    EXPECT_FALSE(player.Visible("TutorialPanel/btn_close"));
    Back();
    ASSERT_TRUE(pages && !pages->isReadyToDestroy);
    ASSERT_TRUE(player.Tap("btn_nextguide")) << player.Why();
    EXPECT_TRUE(player.Visible("lbl_tufulltext") && !player.Visible("spr_tuspr"));
    ASSERT_TRUE(player.Tap("btn_prevguide")) << player.Why();
    EXPECT_TRUE(player.Visible("TutorialPanel/btn_close"));
    Back();
    if (pages) pages->CloseThis();
    game.Run(0.3f);
    EXPECT_EQ(ends, 1);

    Pages("59000999");
    EXPECT_TRUE(log.Contains("59000999"));
    EXPECT_TRUE(player.Tap("TutorialPanel/btn_close")) << player.Why();
}

TEST_F(Story, TheMovieAlwaysLeavesByItsExit) {
    Movie("no_such_film");
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(log.Contains("no_such_film"));
    Movie("GameOpenning__cn", true);
    EXPECT_EQ(ends, 2);
    EXPECT_FALSE(Screen("VideoPlayerPanel"));

    for (bool off : {true, false}) {
        tol.soundManager->Sound_ON_OFF(3, off);
        Movie("GameOpenning__cn");
        EXPECT_TRUE(tol.soundManager->m_audioSource(3).mute);
        game.Run(37.5f);
        EXPECT_EQ(tol.soundManager->m_audioSource(3).mute, off) << "the player's setting is back";
    }
    EXPECT_EQ(ends, 4);
    game.Run(1);
    EXPECT_TRUE(player.FindAll("Video_Raw_Image").empty()) << "the last picture fades away over what follows";
}

TEST_F(Story, TheGuidesConditions) {
    auto& data = *DataCenter::Instance();
    data.User->Level = 10;
    data.GuideNoviceCache[7] = 1;
    data.sectionSnapshot[21] = 0, data.sectionSnapshot[22] = 1;
    data.Chapters[20] = engine::New<ProtoChapter>({.Id = 20, .Progress = 3});
    data.Quest[5] = engine::New<ProtoQuest>({.Id = 5, .State = QuestState::Finished});
    tol.dataCache->m_currentHeroId = 11;
    const struct {
        const char *trigger, *content;
        bool holds;
    } cases[] = {
        {"16", "", true},          {"99", "x", true},      {"1", "7", false},         {"9", "7", true},
        {"2", "21", true},         {"2", "22", false},     {"3", "22", true},         {"3", "23", false},
        {"4", "20*3", true},       {"4", "20*4", false},   {"5", "43200000", true},   {"6", "43200000*1", false},
        {"1|7", "8|10", true},     {"1|7", "8|11", false}, {"14", "5", true},         {"8", "5", false},
        {"10", "0", false},        {"11", "11", true},     {"12", "22900010", false}, {"13", "0", false},
        {"15", "16000001", false},
    };
    for (auto& one : cases) {
        GuidenoviceData step;
        step.trigger = one.trigger, step.content = one.content;
        EXPECT_EQ(tol.m_guideCheck().CheckTrigger(step), one.holds) << one.trigger << " with " << one.content;
    }
}

TEST_F(Story, WhichGroupBegins) {
    Rows<GuidenoviceData>(R"([
        {"id": 1, "group": 1, "uiName": "Inn", "triggerPoint": 1, "trigger": "16"},
        {"id": 2, "group": 2, "uiName": "Inn", "triggerPoint": 1, "trigger": "16", "bootType": 1, "priority": 5},
        {"id": 3, "group": 3, "uiName": "Inn", "triggerPoint": 1, "trigger": "16", "bootType": 1, "priority": 4},
        {"id": 4, "group": 4, "uiName": "Inn", "triggerPoint": 1, "trigger": "7", "content": "99", "bootType": 2},
        {"id": 5, "group": 5, "uiName": "Inn", "triggerPoint": 1, "trigger": "16", "bootType": 2, "isOpen": 1},
        {"id": 6, "group": 6, "uiName": "Forge", "triggerPoint": 1, "trigger": "16"}])");
    const auto on = [&](const char* screen) {
        Ptr<GuidenoviceData> step;
        return tol.m_guideCheck().CheckUIOpenGuide(screen, step) ? step->id : 0;
    };
    for (int expected : {3, 2, 1, 0}) {
        EXPECT_EQ(on("Inn"), expected);
        tol.m_guideCheck().GuideNoviceCache()[expected] = 1;
    }
    EXPECT_EQ(on("Forge"), 6);
    tol.dataCache->SetGuideProgressId(5);
    EXPECT_EQ(on("Inn"), 5);
    EXPECT_EQ(on("Forge"), 0);
    engine::Preferences::SetInt(GuideCheck::SkipKey, 0);
    EXPECT_EQ(on("Inn"), 0);
    engine::Preferences::Delete(GuideCheck::SkipKey);
}

TEST_F(Story, ClipsPoseTalkAndLiftAndKeepQuietWhenSkipped) {
    std::string said;
    tol.AddNotifyListener(NotifyConst::TALK_EVENT,
                          [&](const Value::List& args) { said += args[0].To<std::string>() + " "; });
    SceneObject& show = engine::Assets::Load<engine::Template>("show_lamps")->Copy();
    auto& cutscene = *show.GetInChildren<engine::Cutscene>();
    auto& wren = *show.FindInTree("m_wren")->Get<engine::FigureRenderer>();
    auto& sparks = *show.FindInTree("m_lamp")->GetInChildren<engine::ParticleSystem>();
    const int leg = wren.skeleton->FindBone("leg");
    const auto turnOf = [&](const char* animation, float time) {
        engine::Pose pose;
        pose.SetSkeleton(wren.skeleton);
        pose.Apply(*wren.skeleton->FindAnimation(animation), time, true);
        return pose.Bones()[size_t(leg)].turn;
    };
    const auto turn = [&] { return wren.GetPose().Bones()[size_t(leg)].turn; };

    cutscene.Play();
    game.Run(1.1f);
    EXPECT_NEAR(turn(), turnOf("run1", cutscene.Now()), 0.1f);
    EXPECT_TRUE(wren.Owner().FindInTree("spineShadow(Clone)"));
    game.Run(0.95f); // running gives way to standing
    EXPECT_GT(std::abs(turn() - turnOf("run1", cutscene.Now())), 1);
    EXPECT_GT(std::abs(turn() - turnOf("idle1", cutscene.Now() - 2)), 1);
    game.Run(1);
    EXPECT_EQ(sparks.order, 0);
    cutscene.SkipAll();
    EXPECT_EQ(said, "81973020 stop stop ");
    EXPECT_EQ(sparks.order, 200);
    EXPECT_EQ(wren.order, 0);
    EXPECT_EQ(wren.GetTracks().Present()->name, "idle1");
}
