// Which features are open, which rows belong to this edition, and which languages it has.
#include "engine/base/Strings.h"
#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "game/config/LanguageType.h"
#include "game/config/Settings.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/FeatureLock.h"
#include "game/facade/Tol.h"
#include "game/platform/GameSetting.h"

#include <algorithm>

using engine::Preferences;

bool Tol::VersionOpen(std::string_view editions) {
    HOOK_RETURN(editions);
    if (editions.empty() || editions == "0") return false;
    return std::ranges::count(engine::Split(editions, "|"), std::to_string(int(GameSetting::Instance()->retailID)));
}

bool Tol::BuildRetailConfirm(BuildRetail edition) {
    HOOK_RETURN(edition);
    return GameSetting::Instance()->retail_build == edition;
}

// A row's value is its condition, how its button looks while it is closed, and the word that tells why it is closed.
// The condition is -1 closed, 0 open, up to 9999 a level, from 10000 on a mission.
bool Tol::isSysconfOn(int id) const {
    HOOK_RETURN(this, id);
    auto& row = GetExcelData<SysconfData>(id);
    if (!row || !VersionOpen(row->versionOpen)) return false;
    int condition = BaseData::SplitToInt32ListError(row->value, '|', -1).at(0);
    if (auto told = dataCache->functionSwitcher.find(id); told != dataCache->functionSwitcher.end())
        condition = told->second;
    const FeatureLock lock{condition};
    if (!lock.IsMission()) return condition == 0 || lock.IsMet();
    const auto player = DataCenter::Instance();
    return player && player->sectionSnapshot.contains(condition); // here a mission need only be open, not cleared
}

bool Tol::GetSysconfValue(std::string_view key, std::string& value) const {
    HOOK_RETURN(this, key, engine::hook::Out(value));
    value.clear();
    if (auto table = GetExcelDic<SysconfData>())
        for (auto& [id, row] : *table)
            if (row->key == key) {
                value = row->value;
                return true;
            }
    return false;
}

void Tol::Refresh_SysBtnConfig() {
    HOOK(this);
    m_sysBtnConfig.Guarded("a button's condition");
}

bool Tol::GetBoolConfig(std::string_view key, bool fallback) {
    HOOK_RETURN(key, fallback);
    return Preferences::GetInt(key, fallback) == 1;
}

void Tol::SetBoolConfig(std::string_view key, bool on) {
    HOOK(key, on);
    Preferences::SetInt(key, on);
    Preferences::Save();
}

std::string Tol::NewKey(std::string_view id) {
    HOOK_RETURN(id);
    const int64_t player = DataCenter::UserId();
    return player ? Format("{0}_new_{1}", player, id) : Format("0_Item_{0}", id);
}

void Tol::NoNew(std::string_view id) {
    HOOK(id);
    Preferences::Delete(NewKey(id));
}

// ---- languages

LanguageType Tol::GetDefaultLanguage() {
    HOOK_RETURN();
    switch (engine::ThisDevice().language) {
        using enum engine::SystemLanguage;
    case ChineseSimplified: return LanguageType::cn;
    case ChineseTraditional: return LanguageType::tw;
    case Japanese: return LanguageType::jp;
    case Korean: return LanguageType::kr;
    default: return GameSetting::Instance()->DefaultLang;
    }
}

void Tol::SetLanguageType(LanguageType value) {
    HOOK(this, value);
    language = value;
    GamePlayerInfomation::SetLanguageType(engine::NameOfValue(value));
}

void Tol::SetLanguageCVType(LanguageType value) {
    HOOK(this, value);
    languageCV = value;
    GamePlayerInfomation::SetLanguageCVType(engine::NameOfValue(value));
}

bool Tol::IsLanguage(std::string_view table) {
    HOOK_RETURN(table);
    return FileDataManager::IsLanguage(table);
}

// The languages that the rows of one kind name for this edition; `place` is the index within a row's value.
static std::vector<LanguageType> LanguagesOf(int first, int last, size_t place) {
    std::vector<LanguageType> languages;
    auto table = Tol::inst().GetExcelDic<SysconfData>();
    if (!table) return languages;
    for (auto& [id, row] : *table) {
        if (id < first || id > last || !Tol::VersionOpen(row->versionOpen)) continue;
        const auto parts = engine::Split(row->value, "|");
        if (auto language = place < parts.size() ? LanguageNamed(parts[place]) : std::nullopt)
            languages.push_back(*language);
        else
            engine::LogError("Sysconf, row {0}: \"{1}\" names no language", id, row->value);
    }
    return languages;
}

// Adds languages to the valid ones, and replaces a chosen language that isn't among them. If the game starts with an
// update, the languages of texts stay in the list when those of voices are added.
static void Choose(const std::vector<LanguageType>& more, std::vector<LanguageType>& valid, LanguageType& chosen) {
    valid.insert(valid.end(), more.begin(), more.end());
    if (!std::ranges::count(valid, chosen)) chosen = valid.front();
}

void Tol::InitGetValidLanguages() {
    HOOK(this);
    const auto languages = LanguagesOf(settings::FirstLanguage, settings::LastLanguage, 0);
    if (languages.empty()) return engine::LogError("没有加载出任何匹配的语言，请先加载系统配置表Sysconf");
    Choose(languages, ValidLanguages, language);
    SetLanguageType(language);
}

void Tol::InitGetValidLanguagesCV() {
    HOOK(this);
    const auto languages = LanguagesOf(settings::FirstVoice, settings::LastVoice, 1);
    if (languages.empty())
        languageCV = language;
    else
        Choose(languages, ValidLanguages, languageCV);
    SetLanguageCVType(languageCV);
}

std::string Tol::m_fontName() const {
    HOOK_RETURN(this);
    return "commonFont__" + std::string(engine::NameOfValue(language));
}
std::string Tol::m_fontSDFName() const {
    HOOK_RETURN(this);
    return "commonFont_SDF__" + std::string(engine::NameOfValue(language));
}
