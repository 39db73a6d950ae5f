#include "game/platform/GameSetting.h"

#include "engine/base/Fields.h"
#include "engine/base/Text.h"

struct AudioMixGroupSetting::Members
    : engine::Fields<engine::Field<&AudioMixGroupSetting::audioType>, engine::Field<&AudioMixGroupSetting::group>> {};

CLASS(GameSetting, Base<engine::DataAsset>, Member<&GameSetting::retailID>, Member<&GameSetting::retail_build>,
      Member<&GameSetting::m_skipTest>, Member<&GameSetting::CRIT_ScaleTime>, Member<&GameSetting::DarkColor>,
      Member<&GameSetting::HitAnimationCure>, Member<&GameSetting::NormalAnimationCure>,
      Member<&GameSetting::DefaultLang>, Member<&GameSetting::AudioGroups>, Member<&GameSetting::PackVersion>,
      Member<&GameSetting::AssetBundleVersion>);

static std::string Next(std::string& version) {
    const size_t end = version.rfind('.') + 1; // 0 without a point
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
