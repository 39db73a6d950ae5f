// The icon, the tips and the column of tabs, with the sample's rows and templates.
#include "game/net/wire/OperationCode.h"
#include "tests/road/Lobby.h"

#include "engine/cutscene/Cutscene.h"
#include "engine/picture/Camera.h"
#include "game/config/Settings.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/Request.h"
#include "game/screens/items/SkillPreviewPanel.h"
#include "game/screens/items/TipsItemMono.h"
#include "game/screens/items/TipsNormalPanelMono.h"
#include "game/screens/rewards/RewardManager.h"
#include "game/ui/kit/LeftBtnGroupMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

using namespace Tolvan::W5::Common;
using Tolvan::W5::Net::Request;

namespace {

constexpr int Wren = 10000001, Cog = 43300001, Parcel = 43500001, Broom = 40000013, StarlitBelt = 41000007;

struct WidgetRoad : Lobby {
    // An empty sheet over the lobby.
    SceneObject& Sheet(Vector2 size, Vector2 at = {}) {
        SceneObject& sheet = SceneObject::MakeUI("sheet", player.Find("HomePanel"));
        sheet.Rect()->SetSize(size);
        sheet.Rect()->SetAnchoredPosition(at);
        return sheet;
    }
    SceneObject& Make(const char* asset, SceneObject& parent) {
        BaseMono::AddChild(asset, &parent);
        Rest();
        return parent.Child(parent.ChildCount() - 1);
    }
    void Tips(const Value::List& args) {
        Tol::inst().Notify(NotifyConst::TIPS_NORMAL_SHOW, args);
        Rest();
    }
    std::set<std::string> LitCells() {
        std::set<std::string> lit;
        for (SceneObject* object : player.Find("TipsNormalPanel")->Tree(false))
            if (object->Name().starts_with("pas(")) lit.insert(object->Name());
        return lit;
    }
};

TEST_F(WidgetRoad, OneIconShowsEveryKindInTurn) {
    AtHome();
    RowOf<ActorData>(Wren).initial = "8*10";
    const auto piece = engine::New<EquipInfo>();
    piece->Makeup(StarlitBelt);
    piece->Level = 4, piece->IsLocked = true;
    const auto weapon = Data().Weapons[40000001];
    weapon->Level = 12, weapon->SkillLevel = 2;
    const struct {
        int id;
        Value record;
        const char *count, *level, *up;
        size_t stars;
        bool lock;
    } cases[] = {
        {StarlitBelt, piece, "", "", "4", 4, true},
        {Cog, piece, "5", "", "", 0, false},
        {40000001, weapon, "", "12", "2", 3, false},
        {StarlitBelt, weapon, "", "", "", 4, false},
        {Wren, Data().Heros[Wren], "5", "15", "", 2, false},
        {Wren, {}, "5", "10", "", 6, false},
        {30001001, {}, "5", "", "1", 0, false},
        {43330001, {}, "5", "", "", 0, false},
    };
    SceneObject& sheet = Sheet({100, 100});
    for (int place = 0; auto& one : cases) {
        SCOPED_TRACE(place);
        SceneObject& icon = BaseMono::EquipItemShow(&sheet, one.id, 5, false, false, one.record)->Owner();
        EXPECT_EQ(player.Text({icon, "lbl_count"}), one.count);
        EXPECT_EQ(player.Text({icon, "lbl_lv"}), one.level);
        EXPECT_EQ(player.Text({icon, "lbl_up"}), one.up);
        EXPECT_EQ(icon.FindInTree("spr_up")->GetTransform().LocalPosition().y, *one.level ? 18 : 39);
        EXPECT_EQ(icon.FindInTree("starGrid")->Tree(false).size() - 2, one.stars);
        EXPECT_EQ(player.Visible({icon, "spr_lock"}), one.lock);
        EXPECT_EQ(player.Visible({icon, "spr_piece"}), one.id == 43330001);

        auto kept = BaseMono::EquipItemShow(&Sheet({100, 100}, {float(place) * 120 - 420, 130}), one.id, 5, false,
                                            false, one.record);
        if (place++ == 3) kept->ShowUser(piece, Data().Heros[Wren]);
    }
    EXPECT_EQ(player.Text("lbl_showTips"), Word(80130046));
    EXPECT_EQ(sheet.ChildCount(), 1);
    Rest();
    Shot("icons");
    EXPECT_TRUE(BaseMono::EquipItemShow(&sheet, Cog, 0, false, false, {}, true, 1));
    EXPECT_TRUE(player.Visible({sheet.Child(1), "obj_check"}));
    BaseMono::EquipItemShow(&sheet, 0, 0);
    EXPECT_FALSE(sheet.Child(0).Active());
}

TEST_F(WidgetRoad, AnIconTakesClicksOnlyWhenAskedAndTurnsOver) {
    AtHome();
    auto icon = BaseMono::EquipItemShow(&Sheet({100, 100}), Cog, 1, true);
    Tap(icon->Owner());
    EXPECT_TRUE(player.Visible("noAddressBg"));
    CloseTips();
    icon->Show(Cog, 1);
    EXPECT_FALSE(icon->Owner().Get<UIEventListener>());
    int own = 0;
    UIEventListener::Get(icon->Owner()).onClick = [&](SceneObject&) { ++own; };
    icon->Show(Cog, 1);
    Tap(icon->Owner());
    EXPECT_EQ(own, 1);

    icon->ShowReverse(OriginType::Destory);
    Wait(0.15f);
    EXPECT_EQ(player.Sprite("spr_source"), "dropBreak");
    Wait(0.15f);
    EXPECT_FALSE(player.Visible("spr_source"));
    EXPECT_FALSE(player.Visible("lbl_topTips"));
    Wait(0.2f);
    EXPECT_EQ(player.Text("lbl_topTips"), Word(80410029));
}

TEST_F(WidgetRoad, OneTabIsChosenAndALockedOneSaysWhy) {
    AtHome(Who::New);
    auto& tabs = LeftBtnGroupMono::Of(Make("LeftBtnGroup", Sheet({212, 400})));
    std::string called;
    auto calls = [&](char name) { return LeftBtnGroupMono::Handler([&called, name](auto) { called += name; }); };
    const auto a = calls('a');
    auto first = tabs.AddEvent(a, 80170000, true), second = tabs.AddEvent(calls('b'), 80170001, false, true);
    auto locked = tabs.AddEvent(calls('c'), 80170002, false, false, settings::ExamSwitch);
    Tap(second->Owner());
    Tap(second->Owner());
    EXPECT_EQ(player.FindAll("btn_active"), std::vector{second->btn_active.SceneObject().get()});
    Shot("tabs");
    Tap(locked->Owner());
    EXPECT_EQ(Message(), Word(80968044, 5));
    Tap("TipsTextPanel/btn_ok");
    EXPECT_EQ(called, "bb");

    tabs.RefreshBtnEvent(locked, {}, 0, false);
    Tol::inst().Refresh_SysBtnConfig();
    EXPECT_FALSE(locked->Owner().Active());
    tabs.RefreshBtnEvent(locked, calls('d'), 80170003, false);
    Tol::inst().Refresh_SysBtnConfig();
    Tap(locked->Owner());
    EXPECT_EQ(called, "bbd");

    BaseMono::GetUIData(second->Owner()).data = BaseMono::GetUIData(locked->Owner()).data = Data().User;
    EXPECT_EQ(tabs.GetBtnByData(Data().User), second);
    tabs.RemoveEvent(a);
    Rest();
    EXPECT_FALSE(first);
    EXPECT_EQ(tabs.m_btnDic.size(), 2u);
}

TEST_F(WidgetRoad, SourcesPreferTheLatestOpenMissions) {
    AtHome();
    std::vector<int> ids;
    for (auto& [id, mission] : *Tol::inst().GetExcelDic<MissionData>())
        if (mission->preview.find("43200000") != std::string::npos && mission->search == 0) ids.push_back(id);
    std::ranges::sort(ids);
    ASSERT_GT(ids.size(), 4u);
    Data().sectionSnapshot = {{ids[2], 1}, {ids[3], 0}};
    Tips({43200000, true});
    for (int link = 1; int id : {ids[0], ids[2], ids[3]}) {
        EXPECT_EQ(player.Text(Format("lbl_address{0}", link)), RowOf<MissionData>(id).NameByWord());
        EXPECT_EQ(bool(player.Find(Format("address{0}", link++))->Get<UIEventListener>()->onClick), id != ids[0]);
    }
    Shot("closed link");
    Tips({43200000});
    EXPECT_FALSE(player.Visible("getAddress"));
    CloseTips();

    auto& pane = TipsItemMono::Of(Make("Tips_item", Sheet({440, 340})));
    pane.ShowTips(43200000, GUIScreenManager::CurrentScreen());
    auto& last = RowOf<MissionData>(ids[3]);
    Rest();
    EXPECT_EQ(player.Text("lbl_gotoName3"), last.subtitleId + " " + last.NameByWord());
    Shot("pane");
    pane.ShowTips(Wren, nullptr);
    EXPECT_FALSE(player.Visible("btn_goto1"));
}

TEST_F(WidgetRoad, TheTipsShowOnlyTheBoxesThatTheyOpened) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Parcel, 5); });
    // Answers a request to open boxes in place of the server.
    auto answer = [](Ptr<Request> request) {
        request->Res = engine::New<OpInfo>({.OpCode = OperationCode::OpenBox});
        request->Res->ViewItems.push_back(engine::New<ProtoViewItem>({.Id = Cog, .Count = 2}));
        Tol::inst().DataProccessCallBack(request);
    };
    Tips({Parcel, true});
    EXPECT_TRUE(player.Visible("btn_openFive"));
    Shot("box");
    Connection(Line::Cut);
    answer(std::make_shared<Request>(Commands::CmdNOP, engine::New<OpInfo>({.OpCode = OperationCode::OpenBox})));
    EXPECT_TRUE(Tol::inst().rewardManager->Current.empty());
    EXPECT_TRUE(player.Visible("btn_openOne"));

    auto& tips = Opened<TipsNormalPanelMono>();
    tips.OpendFive();
    tips.OpendOne(); // dropped while the first waits
    ASSERT_TRUE(tips.m_openRequest);
    EXPECT_EQ(tips.m_openRequest->Req->Int32_1, 5);
    answer(tips.m_openRequest);
    EXPECT_EQ(Tol::inst().rewardManager->Current.size(), 1u);
    EXPECT_FALSE(tips.IsShow());

    Data().ItemCache[ItemGroup::Item][Parcel]->Count = 4;
    Tol::inst().Notify(NotifyConst::TIPS_NORMAL_SHOW, {Parcel, true});
    EXPECT_FALSE(player.Visible("btn_openFive"));
}

TEST_F(WidgetRoad, APieceShowsItsPropertiesAndTheWornPartsOfItsSet) {
    std::string belt;
    AtHome(Who::Seasoned, [&](auto&, server::Player& its) {
        belt = server::AddPiece(its, StarlitBelt);
        const std::string apron = server::AddPiece(its, StarlitBelt + 1);
        its.state.Heros[Wren]->Belt = belt, its.state.Heros[Wren]->Armor = apron;
        its.state.Equiments[belt]->HeroId = its.state.Equiments[apron]->HeroId = Wren;
        its.state.Equiments[belt]->Level = 3;
    });
    Tips({StarlitBelt, false, Data().Equips[belt]});
    EXPECT_NE(player.Text("lbl_equipName").find("+3"), std::string::npos);
    EXPECT_EQ(player.Text("lbl_propertyValue_2"), "2.6%");
    EXPECT_EQ(player.Text("lbl_propertyValue_4"), "<color=#808080ff>--</color>");
    EXPECT_EQ(player.Sprite("spr_friend_code"), "head_wren_half");
    EXPECT_TRUE(player.Text("lbl_suitName").starts_with("<color=#ababab>"));
    for (auto [mark, shown] : {std::pair("spr_suit_0_1", true),
                               {"spr_suit_1_1", true},
                               {"spr_suit_2", true},
                               {"spr_suit_2_1", false},
                               {"spr_suit_3", false}})
        EXPECT_EQ(player.Visible(mark), shown) << mark;
    Shot("piece");

    Tips({StarlitBelt + 1});
    for (auto* widget : {"btn_lock", "spr_friend_code", "spr_suit_0_1"}) EXPECT_FALSE(player.Visible(widget)) << widget;
    Tap("btn_preUse");
    Sees("SkillPreviewPanel");
    auto& preview = Opened<SkillPreviewPanel>();
    const auto first = preview.m_cutscene_Obj;
    Wait(3); // longer than the cutscene lasts
    EXPECT_TRUE(first->Get<engine::Cutscene>()->Playing());
    EXPECT_EQ(engine::Cutscene::Director().target, preview.m_CutsceneRT());
    preview.ShowCutscene("preview_broom");
    EXPECT_FALSE(first);
    Wait(1.1f);
    Shot("broom");
    Tap("SkillPreviewPanel/btn_close");
    EXPECT_FALSE(engine::FindActive<engine::Cutscene>());
}

TEST_F(WidgetRoad, ACutsceneThatComesTooLateIsNotPlayed) {
    AtHome();
    Open("SkillPreviewPanel");
    auto& preview = Opened<SkillPreviewPanel>();
    preview.ShowCutscene("preview_broom");
    GUIScreenManager::PopScreen(&preview);
    Rest();
    EXPECT_FALSE(engine::FindActive<engine::Cutscene>());
}

TEST_F(WidgetRoad, WeaponsSkillsSetsAndMarksHaveBodiesOfTheirOwn) {
    AtHome();
    auto& broom = RowOf<WeaponData>(Broom);
    auto& reach = *TolvanExtensions::Main(&RowOf<SkillData>(broom.skillId + 2));
    reach.frontRange = "0*1|9*0", reach.backRange = "-1*0";
    const auto record = std::make_shared<WeaponInfo>(Tol::inst().GetExcelData<WeaponData>(Broom), 5, 2);
    Data().Heros[broom.user]->Weapon = Broom;
    Tips({Broom, false, record, Data().Heros[broom.user]});
    EXPECT_EQ(LitCells(), (std::set<std::string>{"pas(0*1)", "pas(-1*0)"}));
    EXPECT_EQ(player.Text("lbl_atkNum"), std::to_string(int(record->Atk)));
    EXPECT_EQ(player.Text("lbl_remakeLv"), Word(80130053, 1)); // it isn't one of the player's
    Shot("weapon");
    Tap("btn_right_0");
    EXPECT_TRUE(player.Visible("spr_suit_3_1"));
    Shot("weapon's set");
    Tips({40000002});
    EXPECT_TRUE(player.Visible("weaponDesc"));
    EXPECT_FALSE(player.Visible("btn_right_0"));

    for (auto [id, word, charge] : {std::tuple(30001001, 80002182, true),
                                    {broom.skillId + 1, 80002181, false},
                                    {30000001, 80002183, false},
                                    {45000001, 80002183, false}}) {
        Tips({id});
        EXPECT_EQ(player.Text("lbl_typeName"), Word(word)) << id;
        EXPECT_EQ(player.Visible("obj_cd"), charge) << id;
        if (charge) EXPECT_EQ(player.Text("Tips_Skill/lbl_skillCD"), std::to_string(RowOf<SkillData>(id).CD));
        EXPECT_EQ(player.Visible("passiveSkill"), word == 80002183) << id;
        EXPECT_FALSE(player.Visible("Tips_Weapon"));
        Shot("skill");
    }

    Tips({42000005});
    EXPECT_EQ(player.Text("lbl_typeName"), Word(80130070, 1));
    EXPECT_EQ(player.Text("lbl_propertyValue_1"), "3%");
    EXPECT_TRUE(player.Visible("btn_create"));
    Shot("mark");
    ExpectError("do not contains id:7");
    Tips({7});
    CloseTips();
    Tap("btn_wareHouse");
}

} // namespace
