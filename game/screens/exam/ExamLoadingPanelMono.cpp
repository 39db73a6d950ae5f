// The two teams of an exam or a duel face each other while the battle loads behind them. The battle closes this screen.
#include "engine/object/Scene.h"
#include "engine/text/RichText.h"
#include "engine/tween/Tween.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/HeroInfo.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/SocialRecords.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/stack/GUIScreenManager.h"

using engine::Tween;

WIDGET_MAP(ExamloadingpanelNode, "ExamLoadingPanel", ui_eff_vslight_parent, lbl_selfName, lbl_enemyName, mask_ray,
           gridLeft, gridRight, obj_item_dic_0, spr_playerSkillCard_dic_0, lbl_playerName_dic_0, lbl_playerLv_dic_0,
           obj_item_dic_1, spr_playerSkillCard_dic_1, lbl_playerName_dic_1, lbl_playerLv_dic_1, obj_item_dic_2,
           spr_playerSkillCard_dic_2, lbl_playerName_dic_2, lbl_playerLv_dic_2, obj_item_dic_3,
           spr_playerSkillCard_dic_3, lbl_playerName_dic_3, lbl_playerLv_dic_3, obj_item_dic_4,
           spr_playerSkillCard_dic_4, lbl_playerName_dic_4, lbl_playerLv_dic_4, obj_item_dic_5,
           spr_playerSkillCard_dic_5, lbl_playerName_dic_5, lbl_playerLv_dic_5, obj_item_dic_6,
           spr_playerSkillCard_dic_6, lbl_playerName_dic_6, lbl_playerLv_dic_6, obj_item_dic_7,
           spr_playerSkillCard_dic_7, lbl_playerName_dic_7, lbl_playerLv_dic_7);

namespace {
constexpr int CardsASide = 4;
constexpr float SlideFrom = 500, SlideTime = 0.3f, NameTime = 0.8f;

std::string VersusEffect() { return TolvanExtensions::ResNameByLanguage("ui_eff_vslight__cn"); }
} // namespace

class ExamLoadingPanelMono : public Screen<ExamLoadingPanelMono, ExamloadingpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ExamLoadingPanel", .layer = GUILayerType::Overlay};

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {VersusEffect()};
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        m_uieff = AddChildSync(VersusEffect(), n.ui_eff_vslight_parent.SceneObject().get());
        if (m_uieff) TolvanExtensions::SetChildLayer(*m_uieff, LayerConst::UI);
    }

    void OnCreate() override {
        HOOK(this);
        Screen::OnCreate();
        on(NotifyConst::LOADING_HIDE, [this](const Value::List&) { CloseThis(); });
        auto& session = *Tol::inst().dataCache;
        for (int slot = 0; slot < CardsASide; ++slot) ShowCard(slot, session.m_myTeam[slot]);
        for (int slot = 0; slot < CardsASide; ++slot) ShowCard(CardsASide + slot, session.m_enemyTeam[slot]);
        const auto user = DataCenter::Instance()->User;
        n.lbl_selfName.text(engine::WithoutMarkup(user ? user->Name : "")).hide();
        n.lbl_enemyName.text(
            engine::WithoutMarkup(session.m_rival ? TolvanExtensions::FinalName(*session.m_rival) : ""));
        n.lbl_enemyName.hide();
    }

    void ShowCard(int card, Ptr<HeroInfo> hero) {
        HOOK(this, card, hero);
        At("obj_item_dic_{0}", card).show(bool(hero));
        if (!hero) return;
        At("lbl_playerName_dic_{0}", card).text(hero->Prototype->NameByWord());
        At("lbl_playerLv_dic_{0}", card).text("{0}  {1}", Tol::inst().Word(words::Level), hero->Level);

        auto& tables = Tol::inst().dataManager;
        auto& show = tables.TryGet<ActorshowData>(hero->Prototype->actorShowId);
        auto& outfit = tables.TryGet<FashionData>(hero->FashionId > 0 ? hero->FashionId : show ? show->fashionID : 0);
        const UINode& picture = At("spr_playerSkillCard_dic_{0}", card).hide();
        if (!show || !outfit || outfit->skillShow.empty()) return;
        list_haveRole.push_back(card);
        picture.sprite(outfit->skillShow, 1);
        if (show->position.empty()) return;
        const Vector3 place = Lenient::Point(show->position);
        picture.Transform()->SetLocalPosition({card < CardsASide ? place.x : -place.x, place.y, 0});
    }

    void OnOpened() override {
        HOOK(this);
        Screen::OnOpened();
        for (int card : list_haveRole) {
            const UINode& picture = At("spr_playerSkillCard_dic_{0}", card).show();
            Tween::LocalX(*picture.Transform(), card < CardsASide ? SlideFrom : -SlideFrom, SlideTime).From();
        }
        Invoke(Action<>::Of<&ExamLoadingPanelMono::ShowVersus>(this), SlideTime);
    }

    void ShowVersus() {
        HOOK(this);
        PlayUISkeletonAni(m_uieff.get(), 0, "in", false);
        for (auto* name : {&n.lbl_selfName, &n.lbl_enemyName})
            Tween::Scale(*name->show().Transform(), {2, 2, 2}, NameTime).From();
        Invoke(Action<>::Of<&ExamLoadingPanelMono::StartLoading>(this), std::max(waitTime - 1, 0.0f));
    }

    // Tries again and again until the battle has started.
    void StartLoading() {
        HOOK(this);
        Invoke(Action<>::Of<&ExamLoadingPanelMono::StartLoading>(this), waitTime);
        GUIScreenManager::ShowScreen("battlePanel", [](Ref<GUIScreen> panel) {
            panel->Opening = [](Ref<GUIScreen>) {
                if (auto sounds = Tol::inst().soundManager) sounds->StopBgm();
                Notify(NotifyConst::UI_ACTIVEMANUAL, {false});
                engine::Scene::Load(Tol::BattleSence);
            };
        });
    }

    float waitTime = 3;
    std::vector<int> list_haveRole; // the cards with a picture: the player's are 0 to 3, the rival's 4 to 7
    Ref<SceneObject> m_uieff;

private:
    const UINode& At(const char* name, int card) { return Numbered(*GetNode<ExamloadingpanelNode>(), name, card); }
};
SCREEN(ExamLoadingPanelMono, KEEPS(ExamLoadingPanelMono, waitTime, list_haveRole, m_uieff));
