// The column of tabs at the left of a screen, of which one is chosen. The screen preloads "LeftBtnGroup".
//
//   auto& tabs = LeftBtnGroupMono::Of(*AddChildSync("LeftBtnGroup", n.leftBtnGroup_Parent.SceneObject().get()));
//   auto first = tabs.AddEvent({this, [this](auto) { ShowLetters(); }}, Letters, true);
//   tabs.OnClickBtn(first->Owner());
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(LeftbtngroupNode, "LeftBtnGroup", ContentGrid, LeftScrollView);
WIDGET_MAP(LeftbtngroupitemNode, "LeftBtnGroupItem", btn_active, btn_wait, activityTips, point_activity, lbl_active,
           lbl_wait);

class LeftBtnGroupMono : public ScreenPart<LeftBtnGroupMono, LeftbtngroupNode> {
public:
    using Item = Ref<LeftbtngroupitemNode>;
    using Handler = Action<Ref<SceneObject>>; // gets the object of its tab

    // Adds a tab at the end. `isActivity` marks it as part of an event; `sysID` is the switch that opens it.
    Item AddEvent(Handler handler, int wordID, bool active, bool isActivity = false, int sysID = 0);
    // Uses a tab for something else, without a switch. Without a handler it is hidden.
    void RefreshBtnEvent(Item item, Handler handler, int wordID, bool active, bool isActivity = false);
    Item GetBtnByData(const Value& data); // the first tab whose UIData holds this very record
    void OnClickBtn(SceneObject& object); // chooses that tab and calls its handler, even if it is locked
    void RemoveEvent(Handler handler);    // destroys the tabs that call it

    Ref<SceneObject> itemTemplate;
    std::vector<std::pair<Item, Handler>> m_btnDic; // in the order added

private:
    void Record(const Item& item, Handler handler, int wordID, bool active, bool isActivity, int sysID);
};
