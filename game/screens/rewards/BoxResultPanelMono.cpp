#include "game/screens/rewards/BoxResultPanelMono.h"

#include "engine/tween/Tween.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/SizeFitter.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/rewards/Reveal.h"

using Tolvan::W5::Common::ErrorCode;

SCREEN(BoxResultPanelMono, KEEPS(BoxResultPanelMono, IsCanClick, KeyID, BoxID, Item, ViewItems));

namespace {
enum { KeysLeft = 80260037, AskReroll = 80260039, KeepOrReroll = 80260040, AskKeep = 80260043 };
constexpr int LocationOfKeys = 8, MostWithoutScrolling = 15, IconsInARow = 5;
} // namespace

void BoxResultPanelMono::RegisterCallBack() {
    HOOK(this);
    Screen::RegisterCallBack();
    n.btn_ok.click([this] { OnClickClose(); });
    n.btn_reroll.click([this] { OnClickReRoll(); });
    n.btn_confirm.click([this] { OnClickConfirm(); });
    // After a refusal the player must still decide about the draw. But there is no other way out, so the screen closes
    // if the server knows of no draw, or refuses a second time to let the player keep it.
    for (auto code : {OperationCode::CostAKey, OperationCode::DestroyKey}) reply(code, [this](auto) { CloseThis(); });
    on(NotifyConst::OPERATION_REQUEST_ERROR, [this](const Value::List& args) {
        const auto& answer = *args.at(0).To<Ptr<Tolvan::W5::Net::Request>>()->Res;
        if (answer.OpCode != OperationCode::DestroyKey) return;
        if (answer.ReturnCode == ErrorCode::NothingHappened || refused_) CloseThis();
        refused_ = true;
    });
}

void BoxResultPanelMono::Demand(int _BoxID, const ::ViewItems& _pvis) {
    HOOK(this, _BoxID, _pvis);
    IsCanClick = false;
    BoxID = _BoxID;
    ViewItems = _pvis;
    Item = Tol::inst().GetExcelData<ItemData>(BoxID);
    const ItemData* key = nullptr;
    for (auto& [id, row] : *Tol::inst().GetExcelDic<ItemData>())
        if (row->location == LocationOfKeys && (!key || row->seqencing < key->seqencing)) key = row.get();
    if (key) KeyID = key->id;
    ShowItem();
}

void BoxResultPanelMono::ShowItem() {
    HOOK(this);
    const int count = int(ViewItems.size());
    const bool scrolls = count > MostWithoutScrolling;
    n.equipItemGrid_one.show(!scrolls);
    n.MoreScrollView.show(scrolls);

    const bool byKey = Item && Item->type == int(Tolvan::W5::Common::ItemType::KeyBox) && KeyID > 0;
    n.btn_ok.show(!byKey);
    n.reroll.show(byKey);
    n.lbl_tips.show(byKey);
    if (byKey) {
        const int keys = Owned(KeyID);
        n.lbl_tips.text(KeepOrReroll);
        n.lbl_times.text(KeysLeft, Format(keys < 1 ? "<color=#ff0000ff>{0}</color>" : "{0}", keys));
        BtnState(*n.btn_reroll.SceneObject(), keys > 0);
    }

    const UINode& grid = scrolls ? n.equipItemGrid : n.equipItemGrid_one;
    auto& layout = grid.SceneObject()->GetOrAdd<engine::GridLayout>();
    if (!scrolls) layout.SetConstraint(engine::GridConstraint::FixedColumnCount, std::clamp(count, 1, IconsInARow));
    layout.SetEnabled(true);
    for (int i = 0; i < count; ++i) reveal::ShowIcon(grid, i, ViewItems[size_t(i)]->Id, ViewItems[size_t(i)]->Count);
    for (int i = count; i < grid.SceneObject()->ChildCount(); ++i) reveal::ShowIcon(grid, i, 0, 0);
    moving_.Stop();
    moving_ = StartRoutineSafeExt(PlayMove(grid.SceneObject()));
}

Routine BoxResultPanelMono::PlayMove(Ref<SceneObject> _parent) {
    HOOK_ROUTINE(this, _parent);
    co_await EndOfFrame();
    if (const Ref<engine::SizeFitter> fitter = _parent->Get<engine::SizeFitter>()) {
        fitter->SetEnabled(true);
        fitter->ApplyVertical();
        co_await EndOfFrame();
        fitter->SetEnabled(false);
    }
    engine::Layout::Now(*_parent->Get<UIRect>());
    WaitPlay(_parent->ChildCount());
    IsCanClick = _parent->ChildCount() == 0;
    reveal::SlideIn(*_parent, {this, [this] { WaitPlay(0); }});
}

void BoxResultPanelMono::WaitPlay(int _doNum) {
    HOOK(this, _doNum);
    if (_doNum > 0)
        slides_ = _doNum;
    else if (slides_-- == 1)
        IsCanClick = true;
}

bool BoxResultPanelMono::Landed() {
    if (IsCanClick) return true;
    engine::Tween::CompleteAll();
    return false;
}

void BoxResultPanelMono::OnClickClose() {
    HOOK(this);
    if (!Landed()) return;
    IsCanClick = false; // a second tap would skip the next box
    CloseThis();
    Notify(NotifyConst::NEXT_BOX);
}

void BoxResultPanelMono::OnClickReRoll() {
    HOOK(this);
    if (!Landed() || Owned(KeyID) < 1) return;
    ask(AskReroll, {this, [this] { send::CostAKey(KeyID); }});
}

void BoxResultPanelMono::OnClickConfirm() {
    HOOK(this);
    if (!Landed() || KeyID < 1) return;
    ask(AskKeep, {this, [this] { send::DestroyKey(KeyID); }});
}
