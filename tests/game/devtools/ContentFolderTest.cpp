#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "game/config/DataManager.h"
#include "game/config/LanguageType.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/config/rows/TextRows.h"
#include "game/ui/kit/Layouts.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace engine;

namespace {

struct ContentFolder : testing::Test {
    ContentFolder() { SetFolders({.builtIn = SOURCE_DIR "/content"}); }
    ~ContentFolder() override { SetFolders({}); }
    Game game;
};

TEST_F(ContentFolder, EveryFileIsAnAsset) {
    const std::string folder = GetFolders().builtIn + "/";
    for (auto& path : ListFiles(GetFolders().builtIn, true)) {
        if (path.ends_with(".sprite")) continue;                                // beside a picture
        if (path.ends_with(".portraits") || path.ends_with(".atlas")) continue; // collections
        EXPECT_TRUE(Assets::Load<Asset>(path.substr(folder.size()))) << path;
    }
}

TEST_F(ContentFolder, EveryListOfWidgetsHasATemplateWithAllOfThem) {
    for (auto& name : Layouts::Names()) {
        auto found = Assets::Load<Template>(name);
        ASSERT_TRUE(found) << name;
        for (auto& widget : Layouts::Widgets(name))
            EXPECT_TRUE(found->Root().FindInTree(widget)) << name << ": " << widget;
    }
}

TEST_F(ContentFolder, TheWordsOfAWeaponSkillSayHowMuchEachLevelAdds) {
    for (const LanguageType language : {LanguageType::en, LanguageType::jp, LanguageType::cn, LanguageType::kr}) {
        DataManager tables;
        FileDataManager::LoadFolder(GetFolders().builtIn + "/tables", language, tables);
        const auto harm = [&](const SkillData& skill) {
            return tables.TryGet<SkillattackData>(ToInt(tables.TryGet<SkilleffData>(skill.mainSkillEff)->parameterA))
                ->parameterA;
        };
        for (auto& [id, weapon] : *tables.TryGetAll<WeaponData>())
            for (int level = 2; const auto skill = tables.TryGet<SkillData>(weapon->skillId + level); ++level) {
                const auto first = tables.TryGet<SkillData>(weapon->skillId + 1);
                const auto more = Format("{0}%", std::lround(100 * (harm(*skill) / harm(*first) - 1)));
                const std::string& words = tables.TryGet<WordData>(skill->describeId)->cn;
                EXPECT_NE(words.find(more), words.npos) << id << ", level " << level << ": " << words;
            }
    }
}

} // namespace
