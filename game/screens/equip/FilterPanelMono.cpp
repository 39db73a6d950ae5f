// Selects which qualities a list of equipment shows. Its opener sends the current choice, and gets the new one.
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(FilterpanelNode, "FilterPanel", btn_filter0, btn_filter1, btn_filter2, btn_filter3, btn_filter4, btn_filter5,
           btn_filter0_active, btn_filter1_active, btn_filter2_active, btn_filter3_active, btn_filter4_active,
           btn_filter5_active, btn_ok, btn_cannel, btn_close, mask, panel);

static constexpr int KeepOne = 80004160;
static constexpr int Qualities = 6;

class FilterPanelMono : public Screen<FilterPanelMono, FilterpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "FilterPanel", .layer = GUILayerType::Popup};

    void OnCreate() override {
        HOOK(this);
        on(NotifyConst::QUALITY_FILTER_FIRST, [this](auto& args) { QualityFilterFirst(args); });
        Screen::OnCreate();
    }

    void Start() override {
        HOOK(this);
        ShowQualityBtn();
        n.btn_filter0.click([this] { OnClickQuality0(); });
        n.btn_filter1.click([this] { OnClickQuality1(); });
        n.btn_filter2.click([this] { OnClickQuality2(); });
        n.btn_filter3.click([this] { OnClickQuality3(); });
        n.btn_filter4.click([this] { OnClickQuality4(); });
        n.btn_filter5.click([this] { OnClickQuality5(); });
        n.btn_ok.click([this] { OnClickOK(); });
        for (auto* button : {&n.btn_cannel, &n.btn_close}) button->click([this] { OnClickCancel(); });
    }

    void ShowQualityBtn() {
        HOOK(this);
        ShowThoseOf(Tol::inst().dataCache->m_openQuality(), "btn_filter{0}");
    }

    void QualityFilterFirst(const Value::List& args) {
        HOOK(this, args);
        for (int quality : args.at(0).To<std::vector<int>>()) m_qualityList.push_back(quality);
        QualityClick(-1);
    }

    // With -1 it only shows the current choice.
    void QualityClick(int quality) {
        HOOK(this, quality);
        if (m_qualityList == std::vector{quality}) return tips(KeepOne);
        if (quality != -1 && !std::erase(m_qualityList, quality)) m_qualityList.push_back(quality);
        ShowThoseOf(m_qualityList, "btn_filter{0}_active");
    }

    void OnClickQuality0() {
        HOOK(this);
        QualityClick(0);
    }
    void OnClickQuality1() {
        HOOK(this);
        QualityClick(1);
    }
    void OnClickQuality2() {
        HOOK(this);
        QualityClick(2);
    }
    void OnClickQuality3() {
        HOOK(this);
        QualityClick(3);
    }
    void OnClickQuality4() {
        HOOK(this);
        QualityClick(4);
    }
    void OnClickQuality5() {
        HOOK(this);
        QualityClick(5);
    }

    void OnClickOK() {
        HOOK(this);
        Notify(NotifyConst::QUALITY_FILTER_BACK, Value::List(1, Value(m_qualityList)));
        OnClickClose();
    }

    void OnClickCancel() {
        HOOK(this);
        OnClickClose();
    }

    void OnClickClose() override {
        HOOK(this);
        CloseThis();
        Screen::OnClickClose();
    }

    std::vector<int> m_qualityList; // in the order in which they were chosen

private:
    void ShowThoseOf(const std::vector<int>& qualities, std::string_view name) {
        for (int quality = 0; quality < Qualities; ++quality)
            if (auto& widget = Numbered(*GetNode<FilterpanelNode>(), name, quality))
                widget.show(std::ranges::count(qualities, quality) > 0);
    }
};
SCREEN(FilterPanelMono, KEEPS(FilterPanelMono, m_qualityList));
