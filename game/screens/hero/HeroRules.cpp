#include "game/screens/hero/HeroRules.h"

#include "engine/base/Strings.h"
#include "engine/ui/Image.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/framework/base/BaseMono.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/MediaExtensions.h"
#include "game/ui/kit/BaseNode.h"

namespace heroes {

int Setting(int id) {
    int value = 0;
    auto& row = Tol::inst().GetExcelData<SysconfData>(id);
    return row && engine::TryParse(row->value, value) ? value : 0;
}

bool Choose(std::string_view reference) {
    constexpr int firstId = 1000;
    int number = 0;
    if (!engine::TryParse(reference, number)) return false;
    DataCache& cache = *Tol::inst().dataCache;
    const auto& list = cache.m_HeroList();
    if (number >= firstId) {
        if (BaseMono::GetHeroInfo(number)) cache.m_currentHeroId = number;
    } else if (number >= 0 && !list.empty()) {
        cache.m_currentHeroId = list[std::min(size_t(number), list.size() - 1)]->Id;
    }
    return true;
}

Ptr<FashionData> OutfitOf(const ActorData& actor) {
    Ptr<FashionData> outfit;
    TolvanExtensions::GetFashionData(&actor, outfit);
    return outfit;
}

void ShowPose(const UINode& image, const FashionData* outfit) {
    if (!image || !outfit || outfit->skillShow.empty()) return;
    if (!outfit->HeroFigure.empty()) image.UIRect()->SetAnchoredPosition(BaseMono::StrToV3(outfit->HeroFigure).XY());
    TolvanExtensions::SetSprite(*image.Image(), outfit->skillShow, [picture = image.Image()](auto, auto&) {
        if (picture) TolvanEngine::Extensions::UIImageSetNativeAsceptRadio(*picture);
    });
}

UINode Numbered(BaseNode& map, const char* pattern, int first, int second) {
    const UINode* widget = map.GetUINode(Format(pattern, first, second));
    return widget ? *widget : UINode();
}

} // namespace heroes
