// Lets the player pick some of the qualities 0 to 3, and announces them as "resolve_quality".
#include "game/config/Settings.h"
#include "game/config/rows/TextRows.h"
#include "game/facade/NotifyConst.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(ResolvemorepanelNode, "ResolveMorePanel", btn_filter0, btn_filter1, btn_filter2, btn_filter3,
           btn_filter0_active, btn_filter1_active, btn_filter2_active, btn_filter3_active, btn_ok, btn_cannel, panel,
           mask);

static constexpr int AreYouSure = 80004120;

class ResolveMorePanelMono : public Screen<ResolveMorePanelMono, ResolvemorepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ResolveMorePanel", .layer = GUILayerType::Popup};

    std::vector<int> m_qualityList; // in the order picked

    void Start() override {
        HOOK(this);
        auto& setting = Tol::inst().GetExcelData<SysconfData>(settings::DismantledQualities);
        const auto offered = BaseData::SplitToInt32HashSet(setting ? setting->value : "", '|');
        for (int quality = 0; auto* toggle : {&n.btn_filter0, &n.btn_filter1, &n.btn_filter2, &n.btn_filter3}) {
            toggle->show(offered.contains(quality)).click([this, quality] { Toggle(quality); });
            ++quality;
        }
        n.btn_ok.click([this] { ask(AreYouSure, Action<>::Of<&ResolveMorePanelMono::Announce>(this)); });
        n.btn_cannel.click([this] { OnClickClose(); });
        ShowPicked();
    }

    void Toggle(int quality) {
        HOOK(this, quality);
        if (!std::erase(m_qualityList, quality)) m_qualityList.push_back(quality);
        ShowPicked();
    }

    void ShowPicked() {
        HOOK(this);
        int quality = 0;
        for (auto* mark : {&n.btn_filter0_active, &n.btn_filter1_active, &n.btn_filter2_active, &n.btn_filter3_active})
            mark->show(std::ranges::count(m_qualityList, quality++) > 0);
    }

    void Announce() {
        HOOK(this);
        Notify(NotifyConst::RESOLVE_QUALITY, Value::List(1, Value(m_qualityList)));
        OnClickClose();
    }

    void OnClickClose() override {
        HOOK(this);
        CloseThis();
        Screen::OnClickClose();
    }
};
SCREEN(ResolveMorePanelMono, KEEPS(ResolveMorePanelMono, m_qualityList));
