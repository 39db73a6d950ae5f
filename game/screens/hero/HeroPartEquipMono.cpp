// The first tab of the hero screen: the weapon and the three pieces that a hero wears. Taps lead to their screens.
#include "game/config/Settings.h"
#include "game/config/TextList.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/facade/CommonWords.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/hero/BaseHeroPart.h"
#include "game/screens/hero/HeroPanelMono.h"
#include "game/screens/hero/HeroRules.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/screens/items/TipsSections.h"
#include "game/ui/kit/FigureShelf.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/RangeGrid.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

WIDGET_MAP(Hero_EquippartNode, "Hero_EquipPart", btn_equip1, btn_equip2, btn_equip3, weapon, equip, weaponSpineParent,
           obj_lock, ui_eff_suitpanel_weapon, suitAll, lbl_suitName, lbl_weaponName, spr_destroypart, spr_weaponcha,
           lbl_destroypart, lbl_weaponcha, lbl_w_skillName, lbl_w_suitName, lbl_w_unlockDesc, lbl_w_atk, lbl_w_lv,
           spr_exp_w, lbl_w_slLv, lbl_progress, spr_progressValue, spr_progress, spr_w_s, starList_w, w_left, w_right);

namespace {
constexpr int NoSuitWord = 80103051, BonusWord = 80130092, NothingToWearWord = 80130036;
constexpr int Slots = 3;
constexpr Vector2 FullBar{260, 16};
constexpr Color White{1, 1, 1, 1}, Grey{0.62f, 0.6f, 0.66f, 1};

std::string OutOf(int level, int cap) {
    return Format(level < cap ? "{0}/{1}" : "<color=#FFF10E>{0}/{1}</color>", level, cap);
}
} // namespace

class HeroPartEquipMono : public HeroPart<Hero_EquippartNode> {
public:
    int m_clearMax = 6; // how many models are kept

    void OnCreate() override {
        HOOK(this);
        HeroPart::OnCreate();
        n.weapon.click([this] { OnClickWeapon(); });
        UIEventListener::Get(*n.weapon.SceneObject()).m_isClickScale = false;
        for (int type = 0; type < Slots; ++type) {
            const auto button = Slot(type).SceneObject();
            GetUIData(*button).m_int_1 = type;
            Slot(type).click([this, button] { ClickEquip(*button); });
        }
    }

    void RefreshShow(int heroID) override {
        HOOK(this, heroID);
        HeroPart::RefreshShow(heroID);
        const bool joined = heroes::Joined(m_heroInfo());
        auto& row = Tol::inst().GetExcelData<WeaponData>(m_heroInfo()->Weapon);
        n.weapon.show(bool(row));
        n.weaponSpineParent.show(joined);
        n.obj_lock.show(!joined);
        if (row) ShowWeapon(row);
        RefreshEquip();
        n.equip.grey(!joined);
    }

    // Shows the weapon's model or, for a hero who hasn't joined, how much of its price the player has.
    void WeaponSetting(Ptr<WeaponData> row) {
        HOOK(this, row);
        if (heroes::Joined(m_heroInfo())) {
            auto& shelf = m_spines();
            const std::string model = Format("m_w_{0}", row->code);
            shelf.Want(model);
            shelf.Prune(size_t(m_clearMax));
            return shelf.Show(model, {.at = {0, 0, -20}, .order = heroPanelMono->LayerSortingOrder() + 1});
        }
        n.spr_w_s.freshSprite(row->notUnlocked, 1);
        const auto cost = BaseData::SplitToInt32Dict(row->cost, '|', '*');
        if (cost.empty()) return;
        const auto [item, needed] = *cost.begin();
        const int owned = DataCenter::Instance()->GetXCount(item, false);
        n.lbl_progress.text("{0}/{1}", owned, needed);
        const float part = owned < needed ? float(owned) / float(needed) : 1;
        n.spr_progressValue.UIRect()->SetSize({FullBar.x * part, FullBar.y});
    }

    bool IsActiveSuitPart(int suitID) const {
        HOOK_RETURN(this, suitID);
        const auto hero = m_heroInfo();
        auto& suit = Tol::inst().dataManager.TryGet<SuitData>(suitID);
        return hero && suit && suit->type != 0 && std::ranges::count(hero->Suits, suitID);
    }

    void RefreshEquip() {
        HOOK(this);
        auto& tol = Tol::inst();
        const auto hero = m_heroInfo();
        const bool joined = heroes::Joined(hero);
        const auto& pieces = DataCenter::Instance()->Equips;
        const std::string worn[Slots] = {hero->Belt, hero->Armor, hero->Emblem};
        for (int type = 0; type < Slots; ++type) {
            const auto found = joined ? pieces.find(worn[type]) : pieces.end();
            const auto piece = found == pieces.end() ? nullptr : found->second;
            auto& row = tol.GetExcelData<EquipmentData>(piece ? piece->EquipmentId : 0);
            EquipItemShow(Slot(type).SceneObject().get(), row ? row->id : 0, 0, false, false, piece);
            Numbered(Widgets(), "ui_eff_suitpanel_{0}", type + 1).show(row && IsActiveSuitPart(row->suitId));
        }
        n.suitAll.hide();
        if (!joined) {
            n.ui_eff_suitpanel_weapon.hide();
            return;
        }
        for (int suit : hero->Suits)
            if (IsActiveSuitPart(suit)) {
                n.suitAll.show();
                n.lbl_suitName.text(tol.GetBaseData(suit)->NameByWord());
            }
    }

    void ClickEquip(SceneObject& button) {
        HOOK(this, button);
        if (!heroes::Joined(m_heroInfo())) return tips(heroes::NotJoinedWord);
        const int type = GetUIData(button).m_int_1;
        const bool any = std::ranges::any_of(DataCenter::Instance()->Equips, [type](auto& entry) {
            auto& row = Tol::inst().dataManager.TryGet<EquipmentData>(entry.second->EquipmentId);
            return row && row->type == type;
        });
        if (!any) return tips(NothingToWearWord);
        Tol::inst().dataCache->m_currentEquipType = type;
        heroPanelMono->Leave("EquipPanel");
    }

    void OnClickWeapon() {
        HOOK(this);
        heroPanelMono->Leave("WeaponPanel");
    }

    SceneObject* spineWeapon() const { // null while it is loading
        HOOK_RETURN(this);
        return m_spines().Shown();
    }

private:
    FigureShelf& m_spines() const { return FigureShelf::Of(n.weaponSpineParent); }
    UINode Slot(int type) { return Numbered(Widgets(), "btn_equip{0}", type + 1); }

    void ShowWeapon(const Ptr<WeaponData>& row) {
        auto& tol = Tol::inst();
        const auto& weapons = DataCenter::Instance()->Weapons;
        const auto found = weapons.find(row->id);
        const WeaponInfo own = found == weapons.end() ? WeaponInfo(row, 1, 1) : *found->second;

        for (int i = 1; i <= 6; ++i) Numbered(Widgets(), "spr_star{0}_w", i).show(row->star >= i);
        n.lbl_weaponName.text(GetQualityColorText(row->NameByWord(), row->quality));
        ShowSkill(tol.GetExcelData<SkillData>(row->skillId + own.SkillLevel));

        const auto suit = row->suitId < 1 ? nullptr : tol.GetBaseData(row->suitId);
        const bool complete = IsActiveSuitPart(row->suitId);
        n.lbl_w_suitName.color(complete ? White : Grey).text(suit ? suit->NameByWord() : tol.Word(NoSuitWord));
        n.ui_eff_suitpanel_weapon.show(complete);

        n.lbl_w_unlockDesc.color(own.IsLocked ? Grey : White).text("");
        for (auto& [id, value] : BaseData::SplitToSingleDict(row->unlockAttr, '|', '*'))
            n.lbl_w_unlockDesc.text(BonusWord, DataTool::GetPropPCT(PROPERTY(id), value),
                                    tol.Word(words::FirstProperty + id));
        n.lbl_w_atk.text(DataTool::ToInt32String(own.Atk));

        const int cap = heroes::Setting(settings::HighestWeaponLevel);
        Ptr<ExpData> exp;
        const bool grows = own.Level < cap && GetLvExpdata(own.Level, exp);
        const float needed = grows ? Lenient::Part<float>(exp->weaponExp, row->quality) : 0;
        n.lbl_w_lv.text(OutOf(own.Level, cap));
        n.spr_exp_w.fill(needed > 0 ? float(own.Exp) / needed : 0);
        n.lbl_w_slLv.text(OutOf(own.SkillLevel, heroes::Setting(settings::HighestSkillLevel)));
        WeaponSetting(row);
    }

    void ShowSkill(const Ptr<SkillData>& skill) {
        const auto effect = TolvanExtensions::Main(skill.get());
        n.lbl_w_skillName.text(skill ? skill->NameByWord() : "");
        RangeGrid::Show(n.w_right, effect);
        for (auto* trait : {&n.spr_destroypart, &n.lbl_destroypart, &n.spr_weaponcha, &n.lbl_weaponcha})
            trait->show(bool(effect));
        if (effect) TipsSections::ShowTraits(Widgets(), *effect);
    }
};
CLASS(HeroPartEquipMono, Base<BaseHeroPart>, KEEPS(HeroPartEquipMono, m_clearMax),
      Call<&HeroPartEquipMono::spineWeapon>);
