#include "game/screens/items/TipsSections.h"

#include "engine/base/Sort.h"
#include "engine/ui/Image.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/facade/CommonWords.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/RichTextExtension.h"
#include "game/net/wire/Enumerations.h"
#include "game/screens/items/SkillPreviewPanel.h"
#include "game/ui/kit/SkillSigns.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

namespace TipsSections {

namespace {
constexpr Color OpenLink{0, 0.9882353f, 1, 1}, ClosedLink{0.5f, 0.5f, 0.5f, 1};

const UINode& Widget(BaseNode& body, const std::string& name) {
    static const UINode none;
    const UINode* found = body.GetUINode(name);
    return found ? *found : none;
}

bool Lists(const std::string& ids, int id) { return ids.find(std::to_string(id)) != ids.npos; }

bool Wears(const std::string& pieceId, const std::string& rows) {
    auto& pieces = DataCenter::Instance()->Equips;
    const auto piece = pieces.find(pieceId);
    return piece != pieces.end() && Lists(rows, piece->second->EquipmentId);
}
} // namespace

std::string KindOf(const EquipmentData& row) {
    using Tolvan::W5::Common::EquipmentType;
    const auto type = EquipmentType(row.type);
    const int kind = type == EquipmentType::Armor    ? words::Armour
                     : type == EquipmentType::Emblem ? words::Emblem
                                                     : words::Belt;
    return Tol::inst().Word(words::FirstPeriod + row.period) + Tol::inst().Word(kind);
}

void ShowProperty(BaseNode& body, int row, int property, float value) {
    auto& icon = Widget(body, Format("spr_propertyName_{0}", row));
    auto& name = Widget(body, Format("lbl_propertyName_{0}", row));
    auto& amount = Widget(body, Format("lbl_propertyValue_{0}", row));
    if (auto image = icon.Image()) image->SetEnabled(property != 0);
    if (property == 0) {
        for (auto* label : {&name, &amount}) label->text(TolvanEngine::Extensions::RichTextExtension::Grey("--"));
        return;
    }
    icon.freshSprite(Format("property_{0}", property));
    name.text(words::FirstProperty + property);
    amount.text(DataTool::GetPropPCT(PROPERTY(property), value));
}

void ShowSuit(BaseNode& body, const SuitData& suit, const HeroInfo* wearer) {
    const bool complete =
        wearer && wearer->State == HeroInfo::HeroState::Opened && std::ranges::count(wearer->Suits, suit.id);
    const std::string name = suit.NameByWord(), effect = suit.DescribeByWord();
    Widget(body, "lbl_suitName").text(complete ? TolvanExtensions::SkillNameColor(name) : TolvanExtensions::Gray(name));
    Widget(body, "lbl_suit").text(complete ? effect : TolvanExtensions::Gray(effect));

    const struct {
        bool listed, worn;
    } parts[] = {
        {!suit.ornamentId.empty(), wearer && Wears(wearer->Belt, suit.ornamentId)},
        {!suit.clothesId.empty(), wearer && Wears(wearer->Armor, suit.clothesId)},
        {!suit.badgeId.empty(), wearer && Wears(wearer->Emblem, suit.badgeId)},
        {suit.weaponId > 0, wearer && wearer->Weapon == suit.weaponId},
    };
    for (int place = 0; auto [listed, worn] : parts) {
        Widget(body, Format("spr_suit_{0}", place)).show(listed);
        Widget(body, Format("spr_suit_{0}_1", place++)).show(listed && worn);
    }
}

void ShowTraits(BaseNode& body, const SkilleffData& effect) {
    Widget(body, "spr_destroypart").freshSprite(skill_signs::Break(effect.breakType));
    Widget(body, "lbl_destroypart").text(words::FirstBreak + effect.breakType);
    Widget(body, "spr_weaponcha").freshSprite(skill_signs::Way(effect.speciality1));
    Widget(body, "lbl_weaponcha").text(words::FirstWay + effect.speciality1);
}

void ShowPortrait(const UINode& image, int heroId) {
    const auto hero = BaseMono::GetHeroInfo(heroId);
    Ptr<FashionData> outfit;
    image.show(hero && TolvanExtensions::GetFashionData(hero->Prototype.get(), outfit));
    if (outfit) image.freshSprite(outfit->friendShow);
}

void OpenPreview(const std::string& cutscene) {
    GUIScreenManager::ShowScreen(SkillPreviewPanel::Info.asset, [cutscene](Ref<GUIScreen> screen) {
        if (auto* preview = dynamic_cast<SkillPreviewPanel*>(screen.get())) preview->m_promotionalVideo = cutscene;
    });
}

std::vector<Ptr<MissionData>> Sources(int itemId, bool fromParts) {
    std::vector<Ptr<MissionData>> found;
    if (auto missions = Tol::inst().GetExcelDic<MissionData>())
        for (auto& [id, mission] : *missions)
            if (mission->search == 0 &&
                (Lists(mission->preview, itemId) || (fromParts && Lists(mission->partPreview, itemId))))
                found.push_back(mission);
    engine::SortBy(found, [](auto& one) { return BaseMono::IsSectionOpening(one->id) ? -one->id : one->id; });
    found.resize(std::min<size_t>(found.size(), 3));
    engine::SortBy(found, [](auto& one) { return one->id; });
    return found;
}

void ShowLink(const UINode& link, const UINode& label, int missionId, Action<SceneObject&> click) {
    if (!link) return;
    const bool open = BaseMono::IsSectionOpening(missionId);
    label.color(open ? OpenLink : ClosedLink);
    link.grey(!open);
    BaseMono::GetUIData(*link.SceneObject()).data = open ? Value(missionId) : Value();
    UIEventListener::Get(*link.SceneObject()).onClick = open ? std::move(click) : nullptr;
}

} // namespace TipsSections
