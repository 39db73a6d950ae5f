#include "game/screens/items/TipsEquipMono.h"

#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/items/TipsSections.h"
#include "game/ui/widgets/UIData.h"

CLASS(TipsEquipMono, Base<BaseMono>, KEEPS(TipsEquipMono, m_equipInfoID, m_equipmentId),
      Call<&TipsEquipMono::ShowTips>);

namespace {
enum { Lock = 80130087, Unlock };
}

void TipsEquipMono::OnCreate() {
    HOOK(this);
    ScreenPart::OnCreate();
    reply(OperationCode::EquipLockUnlock, [this](auto) { EquipLockUnlockBack(); });
}

void TipsEquipMono::ShowTips(int _equipmentId, Ptr<EquipInfo> l_equipInfo) {
    HOOK(this, _equipmentId, l_equipInfo);
    auto& tol = Tol::inst();
    auto& row = tol.GetExcelData<EquipmentData>(_equipmentId);
    if (!row) return;
    Owner().SetActive(true);
    const bool own = l_equipInfo && DataCenter::Instance()->Equips.contains(l_equipInfo->Id);
    m_equipInfoID = own ? l_equipInfo->Id : "";
    m_equipmentId = _equipmentId;
    EquipLockUnlockBack();
    n.equipItemParent.show();
    if (l_equipInfo && !own)
        EquipItemShow(n.equipItemParent.SceneObject().get(), _equipmentId, 0, false, false, l_equipInfo);

    EquipInfo piece;
    if (l_equipInfo)
        piece = *l_equipInfo;
    else
        piece.Makeup(_equipmentId);
    TipsSections::ShowPortrait(n.spr_friend_code, piece.HeroId);
    const std::string name = piece.Level < 1 ? row->NameByWord() : Format("{0}+{1}", row->NameByWord(), piece.Level);
    n.lbl_equipName.text(GetQualityColorText(name, row->quality));
    n.lbl_typeName.text(TipsSections::KindOf(*row));
    n.btn_preUse.show(!row->videoDisplay.empty()).click([this] { OnClickPreUse(); });

    auto& body = BaseNode::Of<Tips_EquipNode>(Owner());
    for (int slot = 1; slot <= 4; ++slot) {
        std::pair<int, float> property;
        const bool has = piece.PropertyIndex(slot, property, 0);
        TipsSections::ShowProperty(body, slot, has ? property.first : 0, property.second);
    }
    auto& suit = tol.GetExcelData<SuitData>(row->suitId);
    n.suit_have.show(bool(suit));
    n.noactive.show(!suit);
    if (suit) TipsSections::ShowSuit(body, *suit, GetHeroInfo(piece.HeroId).get());
}

void TipsEquipMono::EquipLockUnlockBack() {
    HOOK(this);
    n.btn_lock.show(!m_equipInfoID.empty());
    Ptr<EquipInfo> piece;
    if (!m_equipInfoID.empty()) {
        if (n.btn_lock) GetUIData(*n.btn_lock.SceneObject()).m_str_1 = m_equipInfoID;
        n.btn_lock.click([this] { OnClickLock(); });
        auto& pieces = DataCenter::Instance()->Equips;
        const auto found = pieces.find(m_equipInfoID);
        if (found == pieces.end()) return;
        piece = found->second;
        n.lbl_lock.text(piece->IsLocked ? Unlock : Lock);
    }
    EquipItemShow(n.equipItemParent.SceneObject().get(), m_equipmentId, 0, false, false, piece);
}

void TipsEquipMono::OnClickLock() {
    HOOK(this);
    send::EquipLockUnlock(GetUIData(*n.btn_lock.SceneObject()).m_str_1);
}

void TipsEquipMono::OnClickPreUse() {
    HOOK(this);
    if (auto& row = Tol::inst().GetExcelData<EquipmentData>(m_equipmentId))
        TipsSections::OpenPreview(row->videoDisplay);
}
