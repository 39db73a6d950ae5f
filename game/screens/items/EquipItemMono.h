// The one icon of whatever a player can have or see: an item, a piece, a weapon, a hero, a skill, a mark. It stands on
// the template "EquipItem", which is always loaded. Screens get one under any widget:
//
//   EquipItemShow(n.rewardGrid.SceneObject().get(), id, count, true, false, {}, false, place);
//
// Icons are used again and again, so Show comes first and the marks after it.
#pragma once
#include "game/ui/kit/Screen.h"
#include "game/ui/widgets/ItemNodes.h"

class EquipInfo;

namespace Tolvan::W5::Common {
enum class OriginType : int;
}

class EquipItemMono : public ScreenPart<EquipItemMono, EquipitemNode> {
public:
    // With `_clickTips` a click tells what it is, with `_showTurn` also where it is found. `_info` is the player's own
    // HeroInfo, EquipInfo or WeaponInfo.
    void Show(int _ID, int _count, bool _clickTips = false, bool _showTurn = false, const Value& _info = {});
    void ShowStar(int _star);
    void ShowCount(const std::string& _str);          // any text in place of the number: "3/5"
    void SetCurrentHeroInfo(Ptr<HeroInfo> _heroInfo); // for whom the tips are shown

    // ---- marks
    void ShowReceived(bool _received); // the tick
    void Selected(bool _selected);     // the tick, for what is picked in a list
    void Choosable(bool choosable);    // an empty mark tells that a tap ticks it
    void Choosed(bool _isChoose);      // the golden frame
    void ShowLocked(bool _locked);
    void ShowNew(int _id); // if the player hasn't seen it yet; 0 changes nothing
    void ShowNew(const std::string& _id);
    void ShowTopTips(int _wordID);
    void ShowUser(Ptr<EquipInfo> _equipInfo, Ptr<HeroInfo> _heroInfo = nullptr); // worn, or too much for this hero
    void UsedManager(bool _isUsed);
    // A piece as the player's lists show it. It counts as seen from then on.
    void ShowOwnPiece(const Ptr<EquipInfo>& piece);

    // ---- rewards
    void ShowReverse(Tolvan::W5::Common::OriginType _originType); // lies face down and turns over
    void ShowCallEff();

    void OnCreate() override;
    void ScrollCellReturn(); // a list gives it back to the pool: it forgets all of this use

    int m_id = 0, m_count = 0;
    Value m_info;
    Ptr<HeroInfo> m_currentHeroInfo;
    std::array<Vector3, 2> m_v3s{{{39, 39, 0}, {39, 18, 0}}}; // of the second badge: alone, and below the level

private:
    void ShowGrowth(const BaseData& row);
    void ShowLvUP(int _lv, int _up);
    void BindClick(bool clickTips, bool showTurn);
    void OnClickItem(SceneObject& widget);
    void OnClickItemAndTurn(SceneObject& widget);
    void EquipLockUnlockBack(Ptr<Tolvan::W5::Net::Request> request);

    Action<SceneObject&> click_; // what Show has bound
};
