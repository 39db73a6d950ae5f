#include "game/ui/kit/LeftBtnGroupMono.h"

#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

CLASS(LeftBtnGroupMono, Base<BaseMono>, Member<&LeftBtnGroupMono::itemTemplate>, Call<&LeftBtnGroupMono::OnClickBtn>);

static void ShowChosen(const LeftbtngroupitemNode& tab, bool chosen) {
    tab.btn_active.show(chosen);
    tab.btn_wait.show(!chosen);
}

LeftBtnGroupMono::Item LeftBtnGroupMono::AddEvent(Handler handler, int wordID, bool active, bool isActivity,
                                                  int sysID) {
    HOOK_RETURN(this, handler, wordID, active, isActivity, sysID);
    if (!itemTemplate) {
        engine::LogError("LeftBtnGroupMono has no itemTemplate");
        return nullptr;
    }
    SceneObject& copy = itemTemplate->Copy(n.ContentGrid.SceneObject().get());
    const Item item = &BaseNode::Of<LeftbtngroupitemNode>(copy);
    Record(item, std::move(handler), wordID, active, isActivity, sysID);
    return item;
}

void LeftBtnGroupMono::RefreshBtnEvent(Item item, Handler handler, int wordID, bool active, bool isActivity) {
    HOOK(this, item, handler, wordID, active, isActivity);
    if (!item) return;
    UIEventListener::Remove(item->Owner()); // also removes the lock that its last use may have had
    if (!handler) return item->Owner().SetActive(false);
    Record(item, std::move(handler), wordID, active, isActivity, 0);
}

void LeftBtnGroupMono::Record(const Item& item, Handler handler, int wordID, bool active, bool isActivity, int sysID) {
    item->Owner().SetActive(true);
    UIEventListener::Get(item->Owner(), sysID).onClick = Action<SceneObject&>::Of<&LeftBtnGroupMono::OnClickBtn>(this);
    if (auto known = std::ranges::find(m_btnDic, item, &std::pair<Item, Handler>::first); known != m_btnDic.end())
        known->second = std::move(handler);
    else
        m_btnDic.emplace_back(item, std::move(handler));
    ShowChosen(*item, active);
    item->activityTips.show(isActivity);
    item->point_activity.hide();
    item->lbl_active.text(wordID);
    item->lbl_wait.text(wordID);
}

LeftBtnGroupMono::Item LeftBtnGroupMono::GetBtnByData(const Value& data) {
    HOOK_RETURN(this, data);
    for (auto& [item, handler] : m_btnDic)
        if (item && GetUIData(item->Owner()).data == data) return item;
    return nullptr;
}

void LeftBtnGroupMono::OnClickBtn(SceneObject& object) {
    HOOK(this, object);
    for (auto& [item, handler] : std::vector(m_btnDic)) {
        if (!item) continue;
        const bool chosen = &item->Owner() == &object;
        ShowChosen(*item, chosen);
        if (chosen) handler(&object);
    }
}

void LeftBtnGroupMono::RemoveEvent(Handler handler) {
    HOOK(this, handler);
    std::erase_if(m_btnDic, [&](auto& tab) {
        if (tab.second != handler) return false;
        if (tab.first) DestroyEnhance(&tab.first->Owner());
        return true;
    });
}
