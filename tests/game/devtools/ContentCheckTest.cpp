#include "game/devtools/ContentCheck.h"
#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/ui/kit/Layouts.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

static std::vector<std::string> FindingsIn(const char* folder) {
    SetFolders({.builtIn = folder});
    std::vector<std::string> findings;
    {
        Game game;
        findings = ContentCheck().Findings();
    }
    SetFolders({});
    return findings;
}

TEST(ContentCheck, NamesWhatDoesNotResolveWithFileAndRow) {
    Layouts::Add("CheckedPanel", "btn_close, lbl_title");
    const auto found = FindingsIn(SOURCE_DIR "/tests/game/devtools/broken_content");
    for (const char* expected : {
             "tables/ItemRecord.json: Item, row 1 (43000001): there is no column \"colour\"",
             "tables/ItemRecord.json: row 43000001, icon: there is no sprite \"no_such_icon\"",
             "tables/ItemRecord.json: row 43000001, describeId: Word has no row 80000404",
             "tables/ItemRecord.json: row 43000002, location: Actor has no row 10000404",
             "tables/ItemRecord.json: row 43000001: players get it, and nothing takes, opens, wears or spends it",
             "tables/ItemRecord.json: row 43220101: players are asked for it, and nothing gives it",
             "tables/ItemboxRecord.json: row 37000001, itemId: there is no item 43000404",
             "tables/ItemboxRecord.json: row 37000002, itemId: \"43000001\" isn't written as it should be",
             "tables/ItemRecord.json: row 43000001: tables/ItemboxRecord.json has a row of this id",
             "tables/MissionRecord.json: row 21000010, backGround: there is no template \"no_such_map\"",
             "tables/MissionRecord.json: row 21000010, unlockCondition: Actor has no row 10000404",
             "tables/MissionRecord.json: row 21000010, monsterAttrPro: \"1|1|1|1\" isn't 5 numbers",
             "FixRecord.data: script 2 of 2: LuaFix:1: there is no method Tol::NoSuchMethod that a script can replace",
             "tables/ChapterRecord.json: row 20001000, chapterReward: needs three or more boxes \"medals*box\", no "
             "number twice",
             "tables/SoundRecord.json: row 86000001, cn: there is no sound \"no_such_music\"",
             "tables/TaskRecord.json: row 54000001, turnTo: there is no screen \"NoSuchPanel\"",
             "tables/TaskRecord.json: row 54000002, turnTo: Mission has no row 21000404",
             "tables/SysconfRecord.json: row 94000013, value: Item has no row 43000404",
             "tables/SysconfRecord.json: row 94940010, value: there is no panorama \"dashed\"",
             "tables/SysconfRecord.json: row 94120002, value: there is no sprite \"spr_language_kr\"",
             "tables/SysconfRecord.json: has no row 94000010, which the game asks for: RenamePrice",
             "tables/SysconfRecord.json: has no row of the key EnergyRecoverSeconds, which the game asks for",
             "tables/WordRecord.json: has no row 80150051, with which the server refuses: WaitAMoment",
             "tables/ExplorefloorRecord.json: row 64000002, challenge: names nothing, but the game needs it",
             "tables/ExplorefloorRecord.json: row 64000002, exploreRandomId1: no row of Explorerandom has the group 7",
             "tables/ExplorefloorRecord.json: has no row of floor 1: the game counts them from 1 on",
             "tables/CostRecord.json: has no row of times 0: the game counts them from 0 on",
             "tables/GuidenoviceRecord.json: row 58000001, clickName: CheckedPanel has no widget \"btn_nowhere\"",
             "tables/ActorRecord.json: row 11000001, actorShowId: there is no figure \"nobody_3_0\"",
             "tables/SkilleffRecord.json: row 31000001, target: \"0|0\" has too few parts",
             "tables/SkilleffRecord.json: row 31000001, hpPer: \"half\" is not a number",
             "tables/SkilleffRecord.json: row 31000001, frontRange: \"2\" isn't written as it should be",
             "tables/SkilleffRecord.json: row 31000001, skilleffPre: \"31000002|\" has a gap",
             "tables/SkilleffRecord.json: row 31000001, probability: at 0 it is never played",
             "tables/SkilleffRecord.json: row 31000001, skillShowId: without a show it is never played",
             "tables/SkilleffRecord.json: row 31000002, skillShowId: its show has no special event",
             "tables/SkilleffRecord.json: row 31000002, parameterA: it needs a duration",
             "tables/SkillshowRecord.json: row 35000001, effEventGroup: \"soon\" is not a whole number",
             "tables/SkillshowRecord.json: row 35000001, sound: \"5*9\" isn't written as it should be",
             "tables/ActorshowRecord.json: row 12000002: stiff_1_0 has no animation \"show\"",
             "tables/BosspartRecord.json: row 16000001: stiff_1_0 has no bone \"nose\"",
             "tables/BosspartRecord.json: row 16000001: stiff_1_0 has no skin \"cracked\"",
             "tables/BosspartRecord.json: row 16000001: \"hurt1\" has no event \"skin_cracked\"",
             "tables/EffRecord.json: row 33000001: stiff_1_0 has no animation \"dance\"",
             "skeletons/stiff_1_0.skeleton: hurt1, event addeff_33000404: Eff has no row 33000404",
             "battle: Eff has no row 33060001, which the game's code uses",
             "tables/TollgateRecord.json: row 22000001, terrianIDs: 2 cells in place of 32",
             "tables/TollgateRecord.json: row 22000001, playerPosition: needs four cells",
             "tables/TollgateRecord.json: row 22000001, monsterPosition: 8*0 is not a cell",
             "tables/TollgateRecord.json: row 22000001, monsterPosition: somebody else begins at 1*1",
             "tables/TollgateRecord.json: row 22000001, monsterPosition: \"11000001*far*0\" can't be read",
             "tables/TollgateRecord.json: row 22000001, terrianProp: the half-round 1.2 never comes",
             "tables/TollgateRecord.json: row 22000001, victoryCondition: \"4\" can't be read",
             "tables/ShopRecord.json: is missing",
             "tables/Word__krRecord.json: is missing",
             "tables/Sound__krRecord.json: is missing",
             "tables/Sound__jpRecord.json: is missing",
             "tables/Word__enRecord.json: has no row 80000002",
             "tables/WordRecord.json: has no row 80000003",
             "tables/Word__enRecord.json: row 80000001: another language has \"{0}\"",
             "tables/Word__enRecord.json: row 80000001: no font of its language has \"〜\" (U+301C)",
             "texts/ServiceTexts.json, jp: has no row Pay",
             "HomePanel.xml: is missing, so a stand-in is laid out from its widgets",
             "CheckedPanel.xml: there is no widget \"lbl_title\"",
             "templates/CheckedPanel.xml:2: there is no engine::Sprite \"no_such_button\"",
             "sprites/torn.png can't be read as Sprite",
             "sprites/dashed.svg: each dash has to be a line of its own",
             "sprites: there is no sprite \"common_spr_x_red\", which the game's code shows",
             "sprites: there is no sprite \"race3\", which the game's code shows",
         })
        EXPECT_TRUE(std::ranges::count(found, expected)) << expected;
    if (HasFailure()) std::puts(Join(found, "\n").c_str());
}
