// Other journeys meet only a few rows of each table. These show every row where its words have the least room, and fail
// as any journey does if one doesn't fit.
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ModeRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"
#include "tests/road/CampaignJourney.h"

namespace {

struct WordsFit : CampaignJourney {
    template <class Data> static auto& Rows() { return *Tol::inst().GetExcelDic<Data>(); }
    void Read() { Wait(0.8f); }

    template <class Data> void ReadTips() {
        for (auto& [id, row] : Rows<Data>()) {
            if (row->icon.empty()) continue;
            Tol::inst().Notify(NotifyConst::TIPS_NORMAL_SHOW, {id, true});
            Rest();
            Read();
            const auto namesIt = [&](SceneObject* part) {
                return player.Text(part).find(row->NameByWord()) != std::string::npos;
            };
            EXPECT_TRUE(std::ranges::any_of(player.Find("TipsNormalPanel")->Tree(false), namesIt)) << id;
            Back();
        }
    }
    // A copy of the template shows the name of each row, and its description if there is a label for it.
    template <class Data> void ReadOn(const char* card, const char* name, const char* description = nullptr) {
        BaseMono::AddChild(card, player.Find("HomePanel"));
        Rest();
        SceneObject* copy = player.Find(card, true);
        ASSERT_TRUE(copy) << card;
        copy->SetActive(true);
        for (auto& [id, row] : Rows<Data>()) {
            Say({copy, name}, row->nameId);
            if (description) Say({copy, description}, row->describeId);
            Read();
        }
        copy->SetActive(false);
    }
    void Say(const Widget& label, int word) {
        ASSERT_TRUE(player.Visible(label)) << label.Describe();
        UINode(*player.Find(label)).text(word ? Word(word) : "");
    }
};

TEST_F(WordsFit, InTheTipsOfEverything) {
    AtHome();
    ReadTips<ItemData>();
    ReadTips<EquipmentData>();
    ReadTips<WeaponData>();
    ReadTips<StigmataData>();
    ReadTips<SkillData>();
}

TEST_F(WordsFit, OnTheCardsOfLists) {
    ExpectError("is left blank"); // a card by itself shows only what is read here
    AtHome();
    ReadOn<ExplorerandomData>("ExploreDoor", "title", "text");
    ReadOn<TaskData>("TaskNewItem", "lbl_taskTitle", "lbl_content");
    ReadOn<MissionData>("BattleSectionItem", "lbl_sectionname");
    ReadOn<ItemData>("ShopItem", "lbl_namelab");
    ReadOn<ActorData>("EnemyNameStyle", "lbl_enemyName");
}

TEST_F(WordsFit, OnThePagesOfEveryHero) {
    AtHome();
    for (auto& [id, actor] : Rows<ActorData>()) {
        if (!actor->IsHero()) continue;
        Open("HeroPanel", std::to_string(id));
        for (const char* tab : {"btn_equip", "btn_skill", "btn_fashion", "btn_detail"}) Tap(tab), Read();
        Tap("MenuPanel/btn_home");
    }
}

} // namespace
