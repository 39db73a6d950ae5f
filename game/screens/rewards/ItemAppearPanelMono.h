// Reveals one item in the colour of its quality. It stays open from item to item; the reward manager closes it.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(ItemappearpanelNode, "ItemAppearPanel", mask, ui_eff_callItem, ui_eff_revealquality, ui_eff_revealquality_1,
           itemParent, ui_eff_nameplate, lbl_weaponName, btn_nextshow, btn_skip);

class ItemAppearPanelMono : public Screen<ItemAppearPanelMono, ItemappearpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ItemAppearPanel", .layer = GUILayerType::Popup};
    static constexpr std::array<engine::Color, 6> QualityBg{{{1, 1, 1, 1},
                                                             {1, 1, 1, 1},
                                                             {1, 0, 156 / 255.f, 1},
                                                             {1, 57 / 255.f, 0, 1},
                                                             {1, 1, 1, 1},
                                                             {0, 1, 140 / 255.f, 1}}};

    void Demand(Ptr<Tolvan::W5::Common::ProtoViewItem> _vitem);
    void Init();
    void Play();
    void PlayQualitySound();
    Routine YieldPlay();
    void OnClickNext();
    void OnClickSkip();

    void RegisterCallBack() override;
    void OnOpened() override;

    Ptr<BaseData> m_base;

private:
    RoutineHandle namePlate_;
};
