// A running game with a few rows of the tables, and an empty store for the player.
#pragma once
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/config/rows/ActorRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/Tol.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "game/platform/GameSetting.h"

#include <gtest/gtest.h>

struct PlayerWorld : testing::Test {
    engine::Game game;
    Tol& tol = Tol::inst();

    PlayerWorld() {
        engine::SetFolders({.builtIn = SOURCE_DIR "/content"});
        GameSetting::Instance()->retailID = TargetRetail::TapTap_7; // the edition of these rows
        GameSetting::Instance()->retail_build = BuildRetail::TapTap;
        Table("Actor", R"([
            {"id": 1001, "weaponId": "501*1*1", "initial": "1*1", "actorShowId": 1, "hp": "1000|50", "hpPct": "0.2",
             "atk": "100|5", "hurtmin": "0.5", "initiative": "3|2", "versionOpen": "7", "sdkEventId": 9},
            {"id": 10010, "weaponId": "502*1*1", "initial": "2*3", "hp": "800|10", "versionOpen": "7"},
            {"id": 1003, "weaponId": "501*1", "versionOpen": "7"}, {"id": 1004, "weaponId": "999*1*1", "versionOpen": "7"},
            {"id": 1005, "weaponId": "501*1*1", "location": 2, "versionOpen": "7"},
            {"id": 1006, "weaponId": "501*1*1", "versionOpen": "2001"}])");
        Table("Actorshow", R"([{"id": 1, "fashionID": 701}])");
        Table("Actorbreach", R"([{"id": 11, "actorId": 1001, "breachLevel": 2, "hp": 200, "atk": 30}])");
        Table("Weapon", R"([
            {"id": 501, "user": 1001, "attack": 100, "attack_g": 4, "suitId": 901},
            {"id": 502, "user": 10010, "linkUser": "10010|10011", "unlockAttr": "3012*0.05"}])");
        Table("Equipment", R"([
            {"id": 601, "attribute1": "3003*10", "attribute3": "3003*5", "strengthenValue": "1|1.2|1.5", "suitId": 901},
            {"id": 602, "type": 1, "attribute1": "3000*40", "attribute2": "3017*0.3", "strengthenValue": "1|2"},
            {"id": 603, "attribute2": "3006*7"}])"); // this one never gets better
        Table("Suit", R"([{"id": 901, "weaponId": 501, "ornamentId": "601|603"}, {"id": 902, "clothesId": "602"}])");
        Table("Fashion", R"([{"id": 701, "open": 1, "versionOpen": "7"}, {"id": 702, "versionOpen": "7"}])");
        Table("Item", R"([{"id": 43000001, "location": 1}, {"id": 43000003, "location": 3}, {"id": 431, "type": 8},
                          {"id": 432, "type": 3, "location": 1001}])");
        store().InitDataCenter();
    }
    ~PlayerWorld() override { engine::SetFolders({}); }
    static void Table(const std::string& name, const std::string& rows) {
        FileDataManager::InitDataManager(name + "Record", rows, Tol::inst().dataManager);
    }
    static DataCenter& store() { return *DataCenter::Instance(); }
    static HeroInfo& Hero(int id) { return *store().Heros.at(id); }
    static void Merge(Tolvan::W5::Common::OpInfo message) { store().ProccessRequestRes(engine::New(message)); }
};
