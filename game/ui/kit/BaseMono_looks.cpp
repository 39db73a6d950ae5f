// Sprites, figures, colours and grey of what a component shows.
#include "engine/picture/SpriteRenderer.h"
#include "engine/skeleton/FigureGraphic.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/text/Outline.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Image.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/data/PropertyDic.h"
#include "game/framework/base/BaseMono.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/RangeGrid.h"
#include "game/ui/widgets/ButtonStates.h"
#include "game/ui/widgets/ItemNodes.h"
#include "game/ui/widgets/TextEffects.h"

using engine::Color;
using engine::Image;

static bool IsSet(Color color) { return !(color == Color{0, 0, 0, 0}); }

void BaseMono::SetSprite(SceneObject* object, const std::string& name, float scale) {
    HOOK(object, name, scale);
    if (!object) return;
    if (auto* renderer = object->Get<engine::SpriteRenderer>())
        TolvanExtensions::SetSprite(*renderer, name);
    else if (auto* image = object->Get<Image>())
        TolvanExtensions::SetSprite(*image, name, {}, scale);
}

void BaseMono::SetRaceIcon(Image& image, int race) {
    HOOK(image, race);
    TolvanExtensions::SetSprite(image, Format("race{0}", race));
}

// ---- figures

static bool Play(SceneObject& object, engine::Figure* figure, int track, const std::string& name, bool loop,
                 const std::string& next) {
    object.SetActive(true);
    if (!figure || !figure->Ready()) return false;
    TolvanExtensions::SetAnimationEx(*figure, track, name, loop);
    if (!loop && !next.empty()) TolvanExtensions::AddAnimationEx(*figure, track, next, true, 0);
    return true;
}

bool BaseMono::PlaySkeletonAni(SceneObject* object, int track, const std::string& name, bool loop,
                               const std::string& next) {
    HOOK_RETURN(object, track, name, loop, next);
    return object && Play(*object, object->Get<engine::FigureRenderer>(), track, name, loop, next);
}

bool BaseMono::PlayUISkeletonAni(SceneObject* object, int track, const std::string& name, bool loop,
                                 const std::string& next) {
    HOOK_RETURN(object, track, name, loop, next);
    return object && Play(*object, object->Get<engine::FigureGraphic>(), track, name, loop, next);
}

// ---- grey

static void Gray(Image& image, bool gray, Color color) {
    TolvanEngine::UIGrayScaleHelper::SetDefaultUIGrayScale(image, gray, false);
    if (IsSet(color)) image.SetColor(color);
}

void BaseMono::BtnState(SceneObject& button, bool _isActive, bool _includeChild, Color color) {
    HOOK(button, _isActive, _includeChild, color);
    if (auto* image = button.Get<Image>()) Gray(*image, !_isActive, color);
    if (_includeChild) ImageGray(button, !_isActive, color);
    for (auto* outline : button.GetAllInChildren<engine::Outline>(true)) {
        auto& keeper = outline->Owner().GetOrAdd<OutLineColor>();
        if (_isActive)
            keeper.ResetColor();
        else
            keeper.GrayColor();
    }
}

void BaseMono::ImageGray(SceneObject& parent, bool gray, Color color) {
    HOOK(parent, gray, color);
    for (auto* image : parent.GetAllInChildren<Image>(true)) Gray(*image, gray, color);
}

// ---- texts and colours

void BaseMono::ReplaceMultilanguage(SceneObject& top) {
    HOOK(top);
    for (SceneObject* object : top.Tree())
        if (object->Name().starts_with("stl_str_")) UINode{*object};
}

std::string BaseMono::FixNumber(int count) {
    HOOK_RETURN(count);
    return count < 1 ? "" : std::to_string(count);
}

std::string BaseMono::GetQualityColorText(const std::string& text, int quality) {
    HOOK_RETURN(text, quality);
    return Tol::GetQualityColorText(text, quality);
}

Color BaseMono::GetQualityColor(int quality) {
    HOOK_RETURN(quality);
    switch (quality) {
    case 1: return {0, 0.7529412f, 1, 1};
    case 2: return {0.89411765f, 0, 1, 1};
    case 3: return {1, 0.7058824f, 0, 1};
    case 4: return {1, 0, 0.36078432f, 1};
    case 5: return {0.05490196f, 0.8f, 0.6509804f, 1};
    default: return {0.92941177f, 0.92941177f, 0.92941177f, 1};
    }
}

std::string BaseMono::GetPropertyUI(PROPERTY property) {
    HOOK_RETURN(property);
    switch (property) {
        using enum PROPERTY;
    case ATKSHOW:
    case ATK:
    case ATKPCT:
    case CRITCHANCE:
    case CRITCOEFFICIENT:
    case HURTPLUS: return "ui_property_1";
    case DEFSHOW:
    case DEF:
    case DEFPCT:
    case PHURTDEF: return "ui_property_2";
    case MAGICDEFSHOW:
    case MAGICDEF:
    case MAGICDEFPCT:
    case MHURTDEF: return "ui_property_3";
    case HPCURRENT:
    case HPSHOW:
    case HP:
    case HPPCT:
    case CRITDEF:
    case HURTMIN:
    case HURTDEF:
    case BEARHELPPLUS: return "ui_property_4";
    case HUMANDEF:
    case BIOCHEMISTRYDEF:
    case MACHINEDEF:
    case NORMALSKILLDEF:
    case ZXCDEF1:
    case SHIELD: return "ui_property_5";
    case CD:
    case PHURTPLUS:
    case MHURTPLUS:
    case HUMANPLUS:
    case BIOCHEMISTRYPLUS:
    case MACHINEPLUS:
    case HELPPLUS:
    case SKILLPLUS:
    case NORMALSKILLPLUS:
    case ZXCPLUS1: return "ui_property_6";
    default: return "ui_property_0";
    }
}

Vector3 BaseMono::StrToV3(std::string_view text) {
    HOOK_RETURN(text);
    return Lenient::Point(text);
}

// ---- stars, items and ranges

// Stars are lit from the last one on: up to 6 of the first kind; from 7 on the second kind takes their places.
bool BaseMono::GetActorBreachData(int heroId, int star, SceneObject* starRow, Ptr<ActorbreachData>& row) {
    HOOK_RETURN(heroId, star, starRow, engine::hook::Out(row));
    row = nullptr;
    if (auto table = Tol::inst().GetExcelDic<ActorbreachData>())
        for (auto& [id, one] : *table)
            if (one->actorId == heroId && one->showLevel == star) {
                row = one;
                break;
            }
    if (!starRow) return bool(row);
    starRow->SetActive(bool(row));
    if (!row) return false;
    const char* const lit = star > 6 ? "common_star_2" : "common_star_1";
    const char* const unlit = star > 6 ? "common_star_1" : "common_star_0";
    for (int p = 0, count = starRow->ChildCount(); p < count; ++p)
        SetSprite(&starRow->Child(count - 1 - p), p <= (star - 1) % 6 ? lit : unlit);
    return true;
}

void BaseMono::SetItemObject(SceneObject& item, int id, int count) {
    HOOK(item, id, count);
    auto row = Tol::inst().dataManager.TryGetBaseData(id);
    if (!row) return engine::LogError("Error: do not contains id:{0}", id);
    const std::string quality = Format("itemquality_{0}", row->quality);
    if (SceneObject* icon = item.FindInTree("spr_eiicon")) {
        SetSprite(icon, row->icon);
        SetSprite(item.FindInTree("spr_eivalue"), quality);
        if (auto amount = GetChildComponentByName<engine::TextMesh>(item, "lbl_amount"))
            TolvanExtensions::SetTextExt(*amount, FixNumber(count));
        return;
    }
    auto& n = BaseNode::Of<EquipitemNode>(item);
    n.spr_icon.sprite(row->icon);
    n.spr_itemquality_ray.sprite(quality);
    n.lbl_count.show().text(FixNumber(count));
}

void BaseMono::SetUpRange(SceneObject* grid, const std::string& range, const std::string& sprite) {
    HOOK(grid, range, sprite);
    if (!grid || range.empty() || sprite.empty()) return;
    constexpr int columns = RangeGrid::Columns, rows = RangeGrid::Rows;
    bool reached[columns * rows] = {};
    for (auto& cell : TolvanExtensions::StrToHashSetRangeV2(range, true))
        if (const int x = int(cell.x) + columns / 2, y = int(cell.y) + rows / 2;
            x >= 0 && x < columns && y >= 0 && y < rows)
            reached[x * rows + y] = true;
    for (int i = 0; i < columns * rows && i < grid->ChildCount(); ++i) {
        const std::string& name = i == columns * rows / 2 ? "common_spr_rangewhite"
                                  : reached[i]            ? sprite
                                                          : "common_spr_rangebot";
        auto* image = grid->Child(i).Get<Image>();
        if (image && (!image->sprite || image->sprite->name != name)) TolvanExtensions::SetSprite(*image, name);
    }
}
