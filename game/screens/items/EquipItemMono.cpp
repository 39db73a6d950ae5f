#include "game/screens/items/EquipItemMono.h"

#include "engine/io/Preferences.h"
#include "engine/tween/Tween.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/HeroInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/net/Request.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/hero/HeroInfoPanelMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

CLASS(EquipItemMono, Base<BaseMono>, KEEPS(EquipItemMono, m_info, m_currentHeroInfo, m_v3s),
      Member<&EquipItemMono::m_id>, Member<&EquipItemMono::m_count>, Call<&EquipItemMono::Show>,
      Call<&EquipItemMono::ShowCount>, Call<&EquipItemMono::ShowReceived>, Call<&EquipItemMono::ScrollCellReturn>);

using engine::Tween;
using Tolvan::W5::Common::ItemType;
using Tolvan::W5::Common::OriginType;

namespace {
enum { InUse = 80250004 };
constexpr float QuarterTurn = 0.2f; // seconds

void ShowIfNamed(const UINode& image, const std::string& sprite) {
    image.show(!sprite.empty());
    if (!sprite.empty()) image.freshSprite(sprite, 1);
}

// Moves the second badge down to make room for a band above it.
void MakeRoom(const UINode& badge, Vector3 below) {
    if (badge) badge.Transform()->SetLocalPosition(below);
}
} // namespace

Ref<EquipItemMono> BaseMono::EquipItemShow(SceneObject* parent, int itemId, int itemCount, bool _isClick,
                                           bool _isShowTurn, const Value& _info, bool _received, int _index) {
    HOOK_RETURN(parent, itemId, itemCount, _isClick, _isShowTurn, _info, _received, _index);
    const auto icons = parent ? parent->GetAllInChildren<EquipItemMono>(true) : std::vector<EquipItemMono*>();
    const Ref<SceneObject> object =
        size_t(_index) < icons.size() ? &icons[size_t(_index)]->Owner() : AddChildSync("EquipItem", parent);
    if (!object) return nullptr;
    const Ref<EquipItemMono> icon = &EquipItemMono::Of(*object);
    icon->Owner().SetActive(itemId != 0);
    if (itemId != 0) {
        icon->Show(itemId, itemCount, _isClick, _isShowTurn, _info);
        icon->ShowReceived(_received);
    }
    return icon;
}

void EquipItemMono::OnCreate() {
    HOOK(this);
    ScreenPart::OnCreate();
    reply(OperationCode::EquipLockUnlock, Tol::OnProccessRequestFinish::Of<&EquipItemMono::EquipLockUnlockBack>(this));
}

// ---- what it is

void EquipItemMono::Show(int _ID, int _count, bool _clickTips, bool _showTurn, const Value& _info) {
    HOOK(this, _ID, _count, _clickTips, _showTurn, _info);
    m_currentHeroInfo = nullptr;
    m_id = _ID;
    m_count = _count;
    m_info = _info;
    n.spr_otherInfo.hide();
    if (n.ui_eff_revealquality2) n.ui_eff_revealquality2.hide();
    Selected(false);
    Choosable(false);
    Choosed(false);
    const auto row = Tol::inst().GetBaseData(_ID);
    n.spr_icon.show(bool(row));
    if (!row) { // from a newer server: shows nothing, and clears what was here before
        ShowGrowth({});
        for (auto* part :
             {&n.spr_piece, &n.spr_item_period, &n.lbl_count, &n.spr_itemquality_frame, &n.spr_itemquality_ray})
            part->hide();
        return;
    }

    const DataEnum kind = row->baseDataType;
    ShowGrowth(*row);
    const bool fragment = ItemType(row->type) == ItemType::Debris;
    n.spr_piece.show(fragment);
    if (fragment) n.spr_piece.sprite(Format("item_piece_{0}", row->quality));
    n.spr_item_period.show(row->period != 0);
    if (row->period != 0) n.spr_item_period.sprite(Format("item_period_{0}", row->period));
    if (kind != DataEnum::Actor)
        n.spr_icon.freshSprite(row->icon);
    else if (auto& look = Tol::inst().GetExcelData<ActorshowData>(static_cast<ActorData&>(*row).actorShowId))
        n.spr_icon.freshSprite(look->icon);
    if (_count < 1 || kind == DataEnum::Equipment || kind == DataEnum::Weapon)
        n.lbl_count.hide();
    else
        ShowCount(std::to_string(_count));
    ShowIfNamed(n.spr_itemquality_frame, row->frame);
    ShowIfNamed(n.spr_itemquality_ray, row->surface);
    BindClick(_clickTips, _showTurn);
    n.lbl_topTips.hide();
}

// Stars, badges and lock: those of the player's own record if there is one of the right kind.
void EquipItemMono::ShowGrowth(const BaseData& row) {
    int star = row.star, level = 0, up = 0;
    bool locked = false;
    switch (row.baseDataType) {
    case DataEnum::Actor:
        if (auto hero = RecordOf<HeroInfo>(m_info)) {
            star = hero->Star;
            level = hero->Level;
        } else {
            auto initial = BaseData::SplitToInt32ListError(static_cast<const ActorData&>(row).initial, '*', 0);
            initial.resize(2);
            star = initial[0];
            level = initial[1];
        }
        break;
    case DataEnum::Equipment:
        if (auto piece = RecordOf<EquipInfo>(m_info)) {
            locked = piece->IsLocked;
            up = piece->Level;
        }
        break;
    case DataEnum::Weapon:
        if (auto weapon = RecordOf<WeaponInfo>(m_info)) {
            level = weapon->Level;
            up = weapon->SkillLevel;
        }
        break;
    case DataEnum::Skill: up = static_cast<const SkillData&>(row).level; break;
    default: break;
    }
    ShowLocked(locked);
    ShowLvUP(level, up);
    ShowStar(star);
}

void EquipItemMono::ShowStar(int _star) {
    HOOK(this, _star);
    BaseNode::Of<EquipitemNode>(Owner()).ShowStar(_star);
}

void EquipItemMono::ShowLvUP(int _lv, int _up) {
    HOOK(this, _lv, _up);
    n.spr_lv.show(_lv > 0);
    if (_lv > 0) n.lbl_lv.text(std::to_string(_lv));
    if (n.spr_up) n.spr_up.Transform()->SetLocalPosition(m_v3s[_lv > 0]);
    n.spr_up.show(_up > 0);
    if (_up > 0) n.lbl_up.text(std::to_string(_up));
}

void EquipItemMono::ShowCount(const std::string& _str) {
    HOOK(this, _str);
    n.lbl_count.show().text(_str);
}

void EquipItemMono::SetCurrentHeroInfo(Ptr<HeroInfo> _heroInfo) {
    HOOK(this, _heroInfo);
    m_currentHeroInfo = std::move(_heroInfo);
}

// ---- marks

void EquipItemMono::ShowReceived(bool _received) {
    HOOK(this, _received);
    n.obj_check.show(_received);
}

void EquipItemMono::Selected(bool _selected) {
    HOOK(this, _selected);
    n.obj_check.show(_selected);
}

void EquipItemMono::Choosable(bool choosable) {
    if (const auto mark = GetSelfChild("spr_choice")) mark->SetActive(choosable);
}

void EquipItemMono::Choosed(bool _isChoose) {
    HOOK(this, _isChoose);
    n.spr_choose.show(_isChoose);
}

void EquipItemMono::ShowLocked(bool _locked) {
    HOOK(this, _locked);
    n.spr_lock.show(_locked);
}

void EquipItemMono::ShowNew(int _id) {
    HOOK(this, _id);
    if (_id != 0) ShowNew(std::to_string(_id));
}

void EquipItemMono::ShowNew(const std::string& _id) {
    HOOK(this, _id);
    n.newTips.show(engine::Preferences::Has(Tol::NewKey(_id)));
}

void EquipItemMono::ShowTopTips(int _wordID) {
    HOOK(this, _wordID);
    n.lbl_topTips.show().text(_wordID);
}

void EquipItemMono::ShowUser(Ptr<EquipInfo> _equipInfo, Ptr<HeroInfo> _heroInfo) {
    HOOK(this, _equipInfo, _heroInfo);
    auto& row = Tol::inst().dataManager.TryGet<EquipmentData>(_equipInfo->EquipmentId);
    if (!_heroInfo || !row || _heroInfo->Level >= row->demandLevel) return UsedManager(_equipInfo->HeroId != 0);
    n.spr_otherInfo.show().freshSprite("common_lv_limit");
    MakeRoom(n.spr_up, m_v3s[1]);
    n.lbl_showTips.text(words::LevelTooLow);
}

void EquipItemMono::UsedManager(bool _isUsed) {
    HOOK(this, _isUsed);
    n.spr_otherInfo.show(_isUsed);
    if (!_isUsed) return;
    n.spr_otherInfo.freshSprite("common_in_use");
    MakeRoom(n.spr_up, m_v3s[1]);
    n.lbl_showTips.text(InUse);
}

void EquipItemMono::ShowOwnPiece(const Ptr<EquipInfo>& piece) {
    HOOK(this, piece);
    Show(piece->EquipmentId, 0, false, false, piece);
    ShowUser(piece);
    if (piece->HeroId != 0) Tol::NoNew(piece->Id);
    ShowNew(piece->Id);
    Tol::NoNew(piece->Id);
}

// A locked piece can't stay selected.
void EquipItemMono::EquipLockUnlockBack(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    const auto piece = RecordOf<EquipInfo>(m_info);
    if (!piece) return;
    ShowLocked(piece->IsLocked);
    if (piece->IsLocked) Selected(false);
}

// ---- rewards

void EquipItemMono::ShowReverse(OriginType _originType) {
    HOOK(this, _originType);
    const bool broken = _originType == OriginType::Destory;
    n.spr_source.show().freshSprite(broken ? "dropBreak" : "dropNormal");
    Tween::Kill(GetTransform());
    GetTransform().SetLocalEuler({0, 180, 0});
    auto faceUp = [this, broken] {
        if (broken) ShowTopTips(words::FromParts);
    };
    auto onEdge = [this, faceUp] {
        n.spr_source.hide();
        Tween::LocalRotation(GetTransform(), {0, 360, 0}, QuarterTurn).OnComplete({this, faceUp});
    };
    Tween::LocalRotation(GetTransform(), {0, 270, 0}, QuarterTurn)
        .Ease(engine::Ease::Linear)
        .OnComplete({this, onEdge});
}

void EquipItemMono::ShowCallEff() {
    HOOK(this);
    n.ui_eff_revealquality2.show();
}

// ---- clicks

// A handler that a screen has bound stays, unless tips are requested.
void EquipItemMono::BindClick(bool clickTips, bool showTurn) {
    using Click = Action<SceneObject&>;
    if (clickTips) {
        click_ = showTurn ? Click::Of<&EquipItemMono::OnClickItemAndTurn>(this)
                          : Click::Of<&EquipItemMono::OnClickItem>(this);
        UIEventListener::Get(Owner()).onClick = click_;
    } else if (auto* listener = Owner().Get<UIEventListener>(); listener && listener->onClick) {
        listener->onClick.Remove(std::exchange(click_, {}));
        if (!listener->onClick) UIEventListener::Remove(Owner());
    }
}

void EquipItemMono::OnClickItem(SceneObject& widget) {
    HOOK(this, widget);
    const auto row = Tol::inst().dataManager.TryGetBaseData(m_id);
    if (!row) return;
    if (row->baseDataType != DataEnum::Actor)
        return Notify(NotifyConst::TIPS_NORMAL_SHOW, {m_id, false, m_info, m_currentHeroInfo});
    HeroInfoPanelMono::Open(nullptr, RecordOf<HeroInfo>(m_info), m_id);
}

void EquipItemMono::OnClickItemAndTurn(SceneObject& widget) {
    HOOK(this, widget);
    Notify(NotifyConst::TIPS_NORMAL_SHOW, {m_id, true, m_info, m_currentHeroInfo});
}

void EquipItemMono::ScrollCellReturn() {
    HOOK(this);
    UIEventListener::Remove(Owner());
    Tween::Kill(GetTransform());
    GetTransform().SetLocalEuler({0, 0, 0});
    GetTransform().SetLocalScale({1, 1, 1});
    GetUIData(Owner()).data = m_info = {};
    m_currentHeroInfo = nullptr;
    for (auto* mark : {&n.newTips, &n.spr_source, &n.obj_check, &n.spr_choose, &n.spr_lock, &n.spr_otherInfo})
        mark->hide();
    Choosable(false);
}
