// A journey that ends in rewards.
#pragma once
#include "tests/road/Journey.h"

#include "game/screens/items/EquipItemMono.h"

#include <map>

struct RewardJourney : virtual Journey {
    using Counts = std::map<int, int>;

    // The item icons that a screen shows, with their counts.
    Counts Shown(const std::string& screen) {
        Counts shown;
        if (auto* object = player.Find(screen))
            for (auto* icon : object->GetAllInChildren<EquipItemMono>()) shown[icon->m_id] += icon->m_count;
        return shown;
    }

    // Waits for the reward list, taps through its pages and returns what they showed.
    Counts TakeRewards(Here here = Here::current()) {
        Sees("rewardPanel", here);
        Counts shown;
        for (int page = 0; page < 20 && IsOpen("rewardPanel"); ++page) {
            Wait(2.2f);
            for (auto [id, count] : Shown("rewardPanel")) shown[id] += count;
            Tap("rewardPanel/obj_tapHere", here);
        }
        return shown;
    }

    // Watches a weapon being revealed and its hero coming, and returns the title and the hero's name.
    std::string MeetHero(Here here = Here::current()) {
        Sees("WeaponDevAniPanel", here);
        Wait(1.5f);
        Shot("weapon-half");
        Wait(4.5f);
        Shot("weapon");
        Tap("obj_deveffect_ray", here);
        Sees("CallPanel", here);
        Until([&] { return player.Visible("spr_nextAni"); }, 5, here);
        Shot("hero");
        const std::string said = player.Text("CallPanel/lbl_title") + " " + player.Text("CallPanel/lbl_heroName");
        Tap("CallPanel/btn_mask", here);
        return said;
    }
};
