#include "game/platform/GameSetting.h"

#include "engine/base/Fields.h"
#include "engine/base/Strings.h"

struct AudioMixGroupSetting::Members : MEMBERS(AudioMixGroupSetting, audioType, group) {};

CLASS(GameSetting, Base<engine::DataAsset>, Member<&GameSetting::retailID>, Member<&GameSetting::retail_build>,
      Member<&GameSetting::handler>, Member<&GameSetting::store>, Member<&GameSetting::isDesktop>,
      Member<&GameSetting::hasPhone>, Member<&GameSetting::m_skipTest>, Member<&GameSetting::CRIT_ScaleTime>,
      Member<&GameSetting::DarkColor>, Member<&GameSetting::HitAnimationCure>,
      Member<&GameSetting::NormalAnimationCure>, Member<&GameSetting::DefaultLang>, Member<&GameSetting::AudioGroups>,
      Member<&GameSetting::PackVersion>, Member<&GameSetting::AssetBundleVersion>);

std::vector<std::string> GameSetting::Editions() {
    std::vector<std::string> names;
    for (auto& [path, name] : engine::Assets::BuiltIn().Contents())
        if (path.find("editions/") != path.npos && path.ends_with(".data")) names.push_back(name);
    std::ranges::sort(names);
    return names;
}

bool GameSetting::ChooseEdition(const std::string& name) {
    if (std::ranges::count(Editions(), name) == 0) return false;
    const Held<engine::Asset> file = engine::Assets::BuiltIn().Load(name, typeid(GameSetting));
    const auto* edition = dynamic_cast<GameSetting*>(file.get());
    if (!edition) return false;
    GameSetting& setting = *Instance();
    setting.retailID = edition->retailID;
    setting.retail_build = edition->retail_build;
    setting.handler = edition->handler;
    setting.store = edition->store;
    setting.isDesktop = edition->isDesktop;
    setting.hasPhone = edition->hasPhone;
    setting.DefaultLang = edition->DefaultLang;
    return true;
}

static std::string Next(std::string& version) {
    const size_t end = version.rfind('.') + 1; // 0 without a dot
    const std::string number = std::to_string(engine::ToInt(std::string_view(version).substr(end)) + 1);
    engine::LogInfo("Incremented number to: {0}", number);
    return version.replace(end, version.npos, number);
}

std::string GameSetting::RollPackVersion() {
    HOOK_RETURN(this);
    return Next(PackVersion);
}

std::string GameSetting::RollAssetBundleVersion() {
    HOOK_RETURN(this);
    return Next(AssetBundleVersion);
}
