// The icon for anything that a player can own or see: an item, a piece, a weapon, a hero, a skill, a mark. Its template
// "EquipItem" is always loaded. Screens put one under any widget:
//
//   EquipItemShow(n.rewardGrid.SceneObject().get(), id, count, true, false, {}, false, place);
//
// Icons are reused, so call Show first and set the marks after it.
#pragma once
#include "game/ui/kit/Screen.h"
#include "game/ui/widgets/ItemNodes.h"

class EquipInfo;

namespace Tolvan::W5::Common {
enum class OriginType : int;
}

class EquipItemMono : public ScreenPart<EquipItemMono, EquipitemNode> {
public:
    // With `_clickTips` a click tells what it is, with `_showTurn` also where to find it. `_info` is the player's own
    // HeroInfo, EquipInfo or WeaponInfo.
    void Show(int _ID, int _count, bool _clickTips = false, bool _showTurn = false, const Value& _info = {});
    void ShowStar(int _star);
    void ShowCount(const std::string& _str);          // any text instead of the number: "3/5"
    void SetCurrentHeroInfo(Ptr<HeroInfo> _heroInfo); // the hero for whom the tips are shown

    // ---- marks
    void ShowReceived(bool _received); // the tick
    void Selected(bool _selected);     // the tick, for items selected in a list
    void Choosable(bool choosable);    // shows an empty box, as a hint that a tap ticks it
    void Choosed(bool _isChoose);      // the golden frame
    void ShowLocked(bool _locked);
    void ShowNew(int _id); // if the player hasn't seen it yet; 0 changes nothing
    void ShowNew(const std::string& _id);
    void ShowTopTips(int _wordID);
    // Marks a piece as worn, or as too high for this hero.
    void ShowUser(Ptr<EquipInfo> _equipInfo, Ptr<HeroInfo> _heroInfo = nullptr);
    void UsedManager(bool _isUsed);
    // Shows a piece as the player's lists do, and marks it as seen.
    void ShowOwnPiece(const Ptr<EquipInfo>& piece);

    // ---- rewards
    void ShowReverse(Tolvan::W5::Common::OriginType _originType); // it lies face down and turns over
    void ShowCallEff();

    void OnCreate() override;
    void ScrollCellReturn(); // a list returns it to the pool: resets everything

    int m_id = 0, m_count = 0;
    Value m_info;
    Ptr<HeroInfo> m_currentHeroInfo;
    std::array<Vector3, 2> m_v3s{{{39, 39, 0}, {39, 18, 0}}}; // places of the second badge: alone, and below the level

private:
    void ShowGrowth(const BaseData& row);
    void ShowLvUP(int _lv, int _up);
    void BindClick(bool clickTips, bool showTurn);
    void OnClickItem(SceneObject& widget);
    void OnClickItemAndTurn(SceneObject& widget);
    void EquipLockUnlockBack(Ptr<Tolvan::W5::Net::Request> request);

    Action<SceneObject&> click_; // bound by Show
};
