// The tab of the hero screen on which a hero reads books of experience. While the player chooses how many, the screen's
// bar shows what they would bring.
#include "game/config/KnownIds.h"
#include "game/config/Settings.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/BaseExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/hero/BaseHeroPart.h"
#include "game/screens/hero/HeroPanelMono.h"
#include "game/screens/hero/HeroRules.h"
#include "game/screens/hero/RoleLvUpPanelMono.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

#include <cmath>

using Tolvan::W5::Common::ErrorCode;

WIDGET_MAP(Hero_UppartNode, "Hero_UpPart", btn_left, btn_left_double, btn_right, btn_right_double, btn_ok, btn_turnto,
           lbl_propNum);
// A row with a counter of its own. The tab doesn't use it.
WIDGET_MAP(HerolevelupitemNode, "HeroLevelUpItem", btn_min, btn_minusone, btn_plusone, btn_max, lbl_thiscount,
           lbl_itemName, lbl_itemDesc, equipItemParent);

namespace {
constexpr int Books = items::LastBook + 1 - items::FirstBook;
constexpr int GivesWord = 80130082;

int ExpThrough(int level) {
    Ptr<ExpData> row;
    return BaseMono::GetLvExpdata(level, row) ? row->heroGeneralExp : 0;
}
} // namespace

class HeroPartUpMono : public HeroPart<Hero_UppartNode> {
public:
    int m_currentItemID = 0; // the chosen book
    Ptr<ItemData> m_currentItemData;
    int m_maxItemNum = 0, m_itemNum = 0; // how many of them the player has, and has chosen
    int lvmax = 0, m_maxExp = 0;         // the hero's cap, and the experience still needed for it
    int b4lv = 0;                        // the level when the request was sent
    Ptr<ActorbreachData> m_abData;

    void OnCreate() override {
        HOOK(this);
        HeroPart::OnCreate();
        n.btn_left.click([this] { OnClickLeft(); });
        n.btn_left_double.click([this] { OnClickLeftDouble(); });
        n.btn_right.click([this] { OnClickRight(); });
        n.btn_right_double.click([this] { OnClickRightDouble(); });
        n.btn_ok.click([this] { ClickDoLevelUp(); });
        n.btn_turnto.click([this] { OnClickTurnTo(); });
        reply(OperationCode::HeroLevelUp, [this](auto request) { LevelUpBack(request); });
    }

    void RefreshShow(int heroID) override {
        HOOK(this, heroID);
        HeroPart::RefreshShow(heroID);
        m_currentItemID = 0;
        GetActorBreachData(heroID, m_heroInfo()->Star, nullptr, m_abData);
        RefreshProp();
    }

    // ---- the books. A hero without a row for their star can't level up.
    int GetMaxLvExp() {
        HOOK_RETURN(this);
        const auto hero = m_heroInfo();
        lvmax = m_abData ? std::min(heroes::Setting(settings::HighestHeroLevel), m_abData->maxLevel) : hero->Level;
        return hero->Level >= lvmax ? 0 : ExpThrough(lvmax - 1) - ExpThrough(hero->Level - 1) - hero->Exp;
    }

    void RefreshProp() {
        HOOK(this);
        m_maxExp = GetMaxLvExp();
        for (int i = 0; i < Books; ++i) {
            auto& book = Tol::inst().GetExcelData<ItemData>(items::FirstBook + i);
            const auto slot = Slot("equipItemParent_{0}", i).SceneObject();
            GetUIData(*slot).m_itemId = items::FirstBook + i;
            if (!book) continue;
            const int owned = DataCenter::Instance()->GetXCount(book->id, false);
            if (const auto icon = EquipItemShow(slot.get(), book->id, owned)) ImageGray(icon->Owner(), owned == 0);
            Slot("lbl_propName_{0}", i).text(book->NameByQualityWord());
            Slot("lbl_propDesc_{0}", i).text(GivesWord, book->parameter);
            UINode(*slot).click([this, slot] { OnClickExp(*slot); });
        }
        OnClickExp(
            *Slot("equipItemParent_{0}", m_currentItemID ? m_currentItemID - items::FirstBook : 0).SceneObject());
    }

    void OnClickExp(SceneObject& slot) {
        HOOK(this, slot);
        m_currentItemID = GetUIData(slot).m_itemId;
        m_currentItemData = Tol::inst().GetExcelData<ItemData>(m_currentItemID);
        for (int i = 0; i < Books; ++i) Slot("spr_chooseTip_{0}", i).show(items::FirstBook + i == m_currentItemID);
        m_maxItemNum = m_currentItemData ? DataCenter::Instance()->GetXCount(m_currentItemID, false) : 0;
        Count(0);
    }

    // ---- the counter
    void OnClickLeft() {
        HOOK(this);
        Count(m_itemNum - 1);
    }
    void OnClickLeftDouble() {
        HOOK(this);
        Count(0);
    }
    void OnClickRight() { // may choose more books than the cap needs
        HOOK(this);
        if (m_heroInfo()->Level < lvmax) Count(m_itemNum + 1);
    }
    void OnClickRightDouble() { // chooses the fewest books that reach the cap
        HOOK(this);
        if (m_heroInfo()->Level < lvmax) Count(BooksToCap());
    }

    void ShowPreDetail() {
        HOOK(this);
        n.lbl_propNum.text(std::to_string(m_itemNum));
        n.btn_ok.grey(m_itemNum < 1 && !IsAtCap());
        if (m_itemNum < 1) {
            heroPanelMono->ShowExpBar(0, 0, false);
            return heroPanelMono->ShowCurrentExp();
        }
        int level = 0, exp = 0;
        RefreshPrevLv(level, exp);
        if (level == m_heroInfo()->Level) heroPanelMono->ShowCurrentExp();
        heroPanelMono->ShowExpBar(level, exp, true);
    }

    // The level that the chosen books would bring, and the experience within it.
    void RefreshPrevLv(int& level, int& exp) {
        HOOK(this, engine::hook::Out(level), engine::hook::Out(exp));
        int64_t total = m_heroInfo()->Exp + int64_t(m_currentItemData->parameter) * m_itemNum, within = total;
        Ptr<ExpData> row;
        level = m_heroInfo()->Level;
        for (int next = level; level < lvmax; ++next) { // experience beyond the cap fills the cap's own bar
            level = next;
            within = total;
            if (!GetLvExpdata(level, row)) break;
            total -= row->heroExp;
            if (total < 0) break;
        }
        exp = int(std::min<int64_t>(total >= 1 ? total : within, INT32_MAX));
    }

    // ---- the request
    void ClickDoLevelUp() {
        HOOK(this);
        const auto hero = m_heroInfo();
        if (IsAtCap()) {
            Action<> next;
            if (m_abData && hero->Star < heroes::Setting(settings::MostStars))
                next = Action<>::Of<&HeroPanelMono::ShowBreakBoard>(heroPanelMono.get());
            return TextTips(ErrorCode::CurrentCap, 0, next);
        }
        if (m_currentItemID <= 0 || m_itemNum <= 0) return;
        const int books = std::min(m_itemNum, std::max(1, BooksToCap())); // any more would bring nothing
        // Nothing is sent while another request is waiting. Then `b4lv` must stay the level of that request's hero.
        if (send::LevelUpHero(hero->Id, {{m_currentItemID, books}})) b4lv = hero->Level;
    }

    // The player may have changed to another hero since sending the request.
    void LevelUpBack(Ptr<Tolvan::W5::Net::Request> request) {
        HOOK(this, request);
        const auto hero = GetHeroInfo(request->Req->Int32_0);
        if (hero && hero->Level != b4lv)
            GUIScreenManager::ShowScreen(RoleLvUpPanelMono::Info.asset, [id = hero->Id](Ref<GUIScreen> screen) {
                if (auto* popup = dynamic_cast<RoleLvUpPanelMono*>(screen.get())) popup->Init(id, {});
            });
        RefreshProp();
        if (hero == heroPanelMono->m_heroInfo()) heroPanelMono->PlayLevelUpEff();
    }

    void OnClickTurnTo() {
        HOOK(this);
        auto& tol = Tol::inst();
        HeroPanelMono* panel = heroPanelMono.get();
        if (DataCenter::Instance()->Chapters.contains(chapter_ids::StudyHall))
            tol.m_extensions().TurnToOption(std::to_string(chapter_ids::StudyHall),
                                            {panel, [panel] { panel->CloseThis(); }}, panel);
        else if (const auto chapter = tol.GetBaseData(chapter_ids::StudyHall))
            tips(chapter->describeId);
    }

private:
    bool IsAtCap() { return !m_abData || m_heroInfo()->Level >= m_abData->maxLevel; }
    int BooksToCap() const {
        const int worth = m_currentItemData ? m_currentItemData->parameter : 0;
        return worth > 0 ? int(std::ceil(double(m_maxExp) / worth)) : 0;
    }
    UINode Slot(const char* pattern, int i) { return Numbered(Widgets(), pattern, i); }
    void Count(int books) {
        m_itemNum = std::clamp(books, 0, m_maxItemNum);
        ShowPreDetail();
    }
};
CLASS(HeroPartUpMono, Base<BaseHeroPart>,
      KEEPS(HeroPartUpMono, m_currentItemID, m_currentItemData, m_maxItemNum, m_itemNum, lvmax, m_maxExp, b4lv,
            m_abData));
