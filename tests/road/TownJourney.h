// What the journeys through quests, activities, mail and friends share.
#pragma once
#include "game/data/DataCenter.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/SocialRecords.h"
#include "server/GameServer.h"
#include "tests/road/CampaignJourney.h"
#include "tests/road/RewardJourney.h"

struct TownJourney : RewardJourney, CampaignJourney {
    enum { FriendsTab = 80380001, MeetTab = 80380002, RequestsTab = 80380003, FindTab = 80380004 };

    static int Has(int id) { return Data().GetXCount(id, false); }
    SceneObject* Tab(int word) { return player.WithText("LeftBtnGroupItem", Word(word)); }
    void IsTold(int word, Here here = Here::current()) {
        Until([&] { return !Message().empty(); }, 10, here);
        EXPECT_EQ(Message(), Word(word));
        Tap("TipsTextPanel/btn_ok", here);
    }
    // The connection is lost before the deed, and comes back once the player has been told, for the next try.
    void OnALostLine(Line line, const std::function<void()>& deed) {
        Connection(line);
        deed();
        Until([&] { return Message() == Word(Tolvan::W5::Common::ErrorCode::NetworkTimeout); }, 120);
        Connection(Line::Open);
        Tap("TipsTextPanel/btn_ok");
    }
    void TapOnALostLine(const Widget& button, Line line) {
        Until([&] { return player.Reachable(button); });
        OnALostLine(line, [&] { player.Tap(button); });
    }
    std::vector<std::string> Texts(const Widget& labels) {
        std::vector<std::string> texts;
        for (SceneObject* label : player.FindAll(labels)) texts.push_back(player.Text(label));
        return texts;
    }
    void Find(const std::string& id) {
        Tap(Tab(FindTab));
        Type("inp_otherIdinput", id);
        Tap("btn_findId");
    }
};
