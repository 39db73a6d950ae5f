// What the journeys through the lobby and the storeroom share.
#pragma once
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "tests/road/RewardJourney.h"

struct Lobby : RewardJourney {
    static DataCenter& Data() { return *DataCenter::Instance(); }
    static int Has(int id) { return Data().GetXCount(id, false); }
    template <class Row> static Row& RowOf(int id) { return *Tol::inst().GetExcelData<Row>(id); }
    template <class T> static T& Opened() {
        return dynamic_cast<T&>(*GUIScreenManager::GetScreenFromName(T::Info.asset));
    }
    static void Own(server::Player& its, int item, int count) {
        server::Change(its, item, count - server::Owned(its, item));
    }

    // The visible icons below a widget, in their order.
    std::vector<EquipItemMono*> Icons(const Widget& list) {
        SceneObject* found = player.Find(list);
        return found ? found->GetAllInChildren<EquipItemMono>() : std::vector<EquipItemMono*>();
    }
    std::vector<int> Ids(const Widget& list) {
        std::vector<int> ids;
        for (auto* icon : Icons(list)) ids.push_back(icon->m_id);
        return ids;
    }
    SceneObject* Icon(const Widget& list, int id) {
        for (auto* icon : Icons(list))
            if (icon->m_id == id) return &icon->Owner();
        return nullptr;
    }
    void TapTab(int word) { Tap(player.WithText("LeftBtnGroupItem", Word(word))); }
    void CloseTips() {
        player.TapAt({30, 30});
        Rest();
    }
};
