#include "game/framework/base/TolvanExtensions.h"

#include "game/assets/loading/AssetInfoManager.h"
#include "game/facade/LanguageType.h"
#include "game/facade/Tol.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Screen.h"

std::string TolvanExtensions::ResNameByLanguage(const std::string& name) {
    HOOK_RETURN(name);
    size_t end = name.find("__");
    if (end == name.npos) return name;
    std::string stem = name.substr(0, end + 2);
    std::string resolved = stem + std::string(engine::NameOfValue(Tol::inst().language));
    return AssetInfoManager::Instance()->IsHaveAsset(resolved) ? resolved : stem + "cn";
}

float TolvanExtensions::GetScaleOrthographicSize(Ref<engine::Camera> camera) {
    HOOK_RETURN(camera);
    constexpr float reference = 1.7786666f, size = 3.75f;
    const Vector2 screen = engine::Screen::Size();
    const float aspect = screen.x / screen.y;
    return aspect > reference ? size : reference / aspect * size;
}
