// Raises the piece that DataCache::equipId names by one level at a time.
#include "engine/ui/Image.h"
#include "game/config/TextList.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/extensions/RichTextExtension.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/equip/Gear.h"
#include "game/screens/items/TipsSections.h"
#include "game/ui/kit/Numbered.h"

// The widgets of the four rows of properties are found by their numbers.
WIDGET_MAP(EquipuppanelNode, "EquipUpPanel", EquipItemParent, lbl_name, lbl_typeName, btn_up, btn_close, maxTip,
           materialGrid, lbl_goldCost, ui_eff_blink2, propertyItem_1, obj_cost, mask, propertyGrid,
           spr_propertyValueBg_1, spr_propertyName_1, lbl_propertyName_1, lbl_propertyValue_1, lbl_propertyValue_1_next,
           lbl_propertyValue_1_max, propertyItem_2, spr_propertyValueBg_2, spr_propertyName_2, lbl_propertyName_2,
           lbl_propertyValue_2, lbl_propertyValue_2_next, lbl_propertyValue_2_max, propertyItem_3,
           spr_propertyValueBg_3, spr_propertyName_3, lbl_propertyName_3, lbl_propertyValue_3, lbl_propertyValue_3_next,
           lbl_propertyValue_3_max, propertyItem_4, spr_propertyValueBg_4, spr_propertyName_4, lbl_propertyName_4,
           lbl_propertyValue_4, lbl_propertyValue_4_next, lbl_propertyValue_4_max);

namespace Rich = TolvanEngine::Extensions::RichTextExtension;

namespace {
enum { MaterialShort = 80230036 };
constexpr int Slots = 4;
} // namespace

class EquipUpPanelMono : public Screen<EquipUpPanelMono, EquipuppanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "EquipUpPanel", .layer = GUILayerType::Popup};

    void Start() override {
        HOOK(this);
        reply(OperationCode::EquipUpgrade, [this](auto) { EquipUpgradeBack(); });
        n.btn_close.click([this] { OnClickClose(); });
        if (auto piece = m_equipInfo()) m_equipmentData = Tol::inst().GetExcelData<EquipmentData>(piece->EquipmentId);
        if (!m_equipmentData) return;
        for (auto& factor : engine::Split(m_equipmentData->strengthenValue, "|"))
            list_strengthenValue.push_back(engine::ToFloat(factor));
        CheckLevelMax();
    }

    void CheckLevelMax() {
        HOOK(this);
        if (auto piece = m_equipInfo(); piece && m_equipmentData)
            ShowDetail(piece->Level >= int(list_strengthenValue.size()) - 1);
    }

    void ShowDetail(bool isMax) {
        HOOK(this, isMax);
        const auto piece = m_equipInfo();
        const EquipmentData& row = *m_equipmentData;
        EquipItemShow(n.EquipItemParent.SceneObject().get(), row.id, 0);
        n.lbl_name.text(piece->NameByQualityWord());
        n.lbl_typeName.text(TipsSections::KindOf(row));
        n.btn_up.grey(isMax).click(isMax ? Action<>() : Action<>::Of<&EquipUpPanelMono::OnClickUp>(this));
        n.maxTip.show(isMax);
        for (auto* widget : {&n.obj_cost, &n.materialGrid, &n.lbl_goldCost}) widget->show(!isMax);
        n.propertyItem_1.show();
        for (int slot = 1; slot <= Slots; ++slot) ShowProperty(*piece, slot, isMax);
        if (isMax) return;

        m_costDic = gear::Cost::OfBox(Lenient::Part<int>(row.strengthenCost, piece->Level));
        const std::string gold = std::to_string(Owned(Tol::GoldId));
        n.lbl_goldCost.text("{0}/{1}", m_costDic.ShortOfGold() ? Rich::Red(gold) : gold, m_costDic.gold);
        RefreshMaterial();
    }

    void RefreshMaterial() {
        HOOK(this);
        gear::ShowMaterials(n.materialGrid, m_costDic.materials, true);
    }

    void OnClickUp() {
        HOOK(this);
        if (m_costDic.FirstShortMaterial()) return tips(MaterialShort);
        if (m_costDic.ShortOfGold()) return tips(words::GoldShort);
        send::EquipUpgrade(Session().equipId);
    }

    void EquipUpgradeBack() {
        HOOK(this);
        PlayUISkeletonAni(n.ui_eff_blink2.SceneObject().get(), 0, "in", false);
        CheckLevelMax();
        Notify(NotifyConst::REFRESH_EQUIPUP, {Session().equipId});
    }

    void OnClickClose() override {
        HOOK(this);
        Screen::OnClickClose();
        CloseThis();
    }

    Ptr<EquipInfo> m_equipInfo() const {
        HOOK_RETURN(this);
        auto& pieces = DataCenter::Instance()->Equips;
        const auto found = pieces.find(Session().equipId);
        return found == pieces.end() ? nullptr : found->second;
    }

    Ptr<EquipmentData> m_equipmentData;
    std::vector<float> list_strengthenValue; // the factor of each level
    gear::Cost m_costDic;                    // of the next level

private:
    void ShowProperty(const EquipInfo& piece, int slot, bool isMax) {
        auto widget = [&](std::string_view name) { return Numbered(*GetNode<EquipuppanelNode>(), name, slot); };
        const std::string nothing = Rich::Grey("--");
        std::pair<int, float> property;
        auto value = [&](float factor) {
            return piece.PropertyIndex(slot, property, factor)
                       ? DataTool::GetPropPCT(PROPERTY(property.first), property.second)
                       : nothing;
        };
        const bool filled = piece.PropertyIndex(slot, property, 0);
        const UINode icon = widget("spr_propertyName_{0}");
        if (auto image = icon.Image()) image->SetEnabled(filled);
        if (filled) icon.freshSprite(Format("property_{0}", property.first));
        widget("lbl_propertyName_{0}").text(filled ? Tol::inst().Word(words::FirstProperty + property.first) : nothing);
        widget("lbl_propertyValue_{0}_max").show(isMax).text(value(0));
        widget("lbl_propertyValue_{0}").show(!isMax).text(value(0));
        const UINode next = widget("lbl_propertyValue_{0}_next").show(!isMax);
        if (!isMax) next.text(value(list_strengthenValue.at(size_t(piece.Level) + 1)));
    }
};
SCREEN(EquipUpPanelMono, KEEPS(EquipUpPanelMono, m_equipmentData, list_strengthenValue, m_costDic));
