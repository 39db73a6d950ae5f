#include "game/screens/hero/HeroRules.h"

#include "engine/base/Strings.h"
#include "engine/ui/Image.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/framework/base/BaseMono.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ImageExtensions.h"
#include "game/ui/kit/BaseNode.h"

namespace heroes {

int Setting(int id) {
    int value = 0;
    auto& row = Tol::inst().GetExcelData<SysconfData>(id);
    return row && engine::TryParse(row->value, value) ? value : 0;
}

bool Choose(std::string_view reference) {
    int number = 0;
    if (!engine::TryParse(reference, number)) return false;
    if (const auto hero = Session().LinkedHero(number)) Session().m_currentHeroId = hero->Id;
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

} // namespace heroes
