// A game with the sample content in which battles are played without the menus. A test may lay out waves of its own.
#pragma once
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/MissionRows.h"
#include "game/devtools/battles/Skirmish.h"

#include <gtest/gtest.h>

struct Battles : testing::Test {
    enum { Wren = 10000001, Odo, Pell, Tamsin };
    enum { Ink = 11000001, Moss, Candle, Kettle, Lamp = 11000009, Barrel, Doodle, Draught = 11000013, Seedling };
    enum { OwnMission = 21999000, OwnWave = 22999000 };

    struct Content {
        Content() { engine::SetFolders({.builtIn = SOURCE_DIR "/content"}); }
        ~Content() { engine::SetFolders({}); }
    } content;
    engine::Game game;
    Skirmish skirmish{[this](float dt) { game.Step(dt); }};

    // Adds a row, or takes the place of the one of its id.
    template <class T> static T& Add(T row) {
        std::vector<Ptr<T>> rows;
        for (auto& [id, other] : *Tol::inst().GetExcelDic<T>())
            if (id != row.id) rows.push_back(other);
        rows.push_back(engine::New(std::move(row)));
        Tol::inst().dataManager.AddList(rows);
        return *rows.back();
    }
    template <class T> static T& RowOf(int id) { return *Tol::inst().GetExcelData<T>(id); } // a test may change it

    // Plain ground with these foes: "actor*x*y|...". The team begins in the column 1.
    static TollgateData Wave(const std::string& foes) {
        TollgateData wave = RowOf<TollgateData>(22301010);
        wave.monsterPosition = foes;
        return wave;
    }
    // Makes them the waves of `OwnMission`, with the ids from `OwnWave` on.
    static MissionData& Lay(std::vector<TollgateData> waves) {
        MissionData mission = RowOf<MissionData>(21301010);
        mission.id = OwnMission;
        mission.tollgateId.clear();
        for (int id = OwnWave; auto& wave : waves) {
            mission.tollgateId += Format(id == OwnWave ? "{0}" : "|{0}", wave.id = id);
            Add(wave), ++id;
        }
        return Add(mission);
    }
    // Up to the player's first turn. Both sides wait for the test.
    void BeginByHand(std::vector<Skirmish::Hero> team = Skirmish::FirstHeroes(5), int mission = OwnMission) {
        skirmish.Begin({.mission = mission, .team = std::move(team), .players = {Skirmish::Hand, Skirmish::Hand}});
        ASSERT_TRUE(skirmish.UntilTurn()) << Faults();
    }
    bool NextTurn() { return skirmish.EndTurn(), skirmish.UntilTurn(); }

    BattleManager& Director() { return skirmish.Director(); }
    RoleNews& Unit(int newsID) { return *engine::Checked(Director().GetRoleNews(newsID)); } // the team first, from 1
    std::string Faults() { return engine::Join(skirmish.SoFar().faults, "\n"); }
    std::vector<std::string> Logged(std::string_view part) {
        auto lines = skirmish.SoFar().log;
        std::erase_if(lines, [&](auto& line) { return line.find(part) == line.npos; });
        return lines;
    }
};
