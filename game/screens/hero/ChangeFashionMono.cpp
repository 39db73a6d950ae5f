// A screen of its own for the outfits of the heroes who have joined, with a figure and a dot for each card. Nothing in
// the game opens it.
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/hero/HeroRules.h"
#include "game/screens/hero/Wardrobe.h"
#include "game/ui/kit/FigureShelf.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/MorloScrollSnap.h"

WIDGET_MAP(ChangefashionpanelNode, "ChangeFashionPanel", btn_playRoleAni, btn_left, btn_right, obj_fashionscroll,
           obj_fashiongrid, obj_fashionpt, obj_spineParent, obj_spinemask, spr_race, lbl_heroName, lbl_fashionticketnum,
           lbl_fashiondesc, btn_fashionbtn, lbl_btnlab, Viewport, center, pt);

class ChangeFashionMono : public Screen<ChangeFashionMono, ChangefashionpanelNode> {
public:
    static constexpr ScreenInfo Info{
        .asset = "ChangeFashionPanel", .title = 80130042, .background = "uibg_homebackground1"};

    Ptr<ActorshowData> asdata;
    std::vector<Ptr<FashionData>> fashionlist;
    Ptr<FashionData> centerdata; // may be null
    std::vector<Ptr<HeroInfo>> m_openHero;
    int m_heroIndex = -1; // the current hero's index in `m_openHero`
    Ref<MorloScrollSnap> m_MorloScrollSnap;

    void DemandOpen(const std::string& param) override {
        HOOK(this, param);
        Screen::DemandOpen(param);
        heroes::Choose(param);
    }
    engine::Color BackgroundColorMask() const override {
        HOOK_RETURN(this);
        return TolvanExtensions::HalfAlpha;
    }
    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {ChangefashionitemNode::Asset};
    }
    void PreloadAssetComplete() override {
        HOOK(this);
        Screen::PreloadAssetComplete();
        StartRoutineSafeExt(Begin());
    }
    void OnClickClose() override {
        HOOK(this);
        GUIScreenManager::ShowScreen("HeroPanel", {}, this);
    }

    void Start() override {
        HOOK(this);
        n.btn_playRoleAni.click([this] { ClickHeroSpine(); });
        n.btn_left.click([this] { OnClickLeftHero(); });
        n.btn_right.click([this] { OnClickRightHero(); });
        for (auto code : {OperationCode::EquipFashion, OperationCode::UnlockFashion})
            reply(code, [this](auto request) { FashionBack(request); });
        m_MorloScrollSnap = GetSafeComponent<MorloScrollSnap>(*n.obj_fashionscroll.SceneObject());
    }

    // ---- the hero
    void ShowDetail() {
        HOOK(this);
        m_MorloScrollSnap->OnSnapCenter = {};
        m_fashiModelDic().Clear();
        centerdata = nullptr;
        const auto hero = Hero();
        if (!hero) return;
        asdata = Tol::inst().GetExcelData<ActorshowData>(hero->Prototype->actorShowId);
        n.spr_race.sprite(Format("race{0}", hero->Prototype->race));
        n.lbl_heroName.text(hero->Prototype->NameByWord());
        fashionlist = wardrobe::OutfitsOf(hero->Id);
        n.lbl_fashiondesc.text("");
        ConfigFashionWidget();
        CreateFashionPoint();
        ChangeBtnStatus();
        m_MorloScrollSnap->OnSnapCenter = {this, [this](Ref<SceneObject> card) { CenterFashionItem(card); }};
        const auto worn = std::ranges::find(fashionlist, hero->FashionId, [](auto& row) { return row->id; });
        wardrobe::Jump(*m_MorloScrollSnap, Grid(), worn == fashionlist.end() ? 0 : int(worn - fashionlist.begin()));
    }

    SceneObject* fashionspine() const { return m_fashiModelDic().Shown(); } // null if there is none
    bool m_roleAdding() const { return m_fashiModelDic().Loading(); }
    void OnClickLeftHero() {
        HOOK(this);
        Step(m_heroIndex < 1 ? int(m_openHero.size()) - 1 : m_heroIndex - 1);
    }
    void OnClickRightHero() {
        HOOK(this);
        Step(m_heroIndex + 1 < int(m_openHero.size()) ? m_heroIndex + 1 : 0);
    }
    void ClickHeroSpine() {
        HOOK(this);
        if (asdata) Tol::inst().PlayClickHeroAnimation(*asdata, fashionspine());
    }

    // ---- cards and dots
    void ConfigFashionWidget() {
        HOOK(this);
        n.lbl_fashionticketnum.text(std::to_string(wardrobe::Tickets()));
        const int count = int(fashionlist.size());
        while (Grid().ChildCount() > count) DestroyEnhance(&Grid().Child(Grid().ChildCount() - 1));
        for (int i = 0; i < count; ++i)
            LayFashionItem(i < Grid().ChildCount() ? Ref<SceneObject>(&Grid().Child(i))
                                                   : AddChildSync(ChangefashionitemNode::Asset, &Grid()),
                           fashionlist[size_t(i)]);
    }

    void LayFashionItem(Ref<SceneObject> card, Ptr<FashionData> row) {
        HOOK(this, card, row);
        wardrobe::ShowCard(*card, row, row->NameByWord(), [this, card] { OnClickFashionItem(*card); });
    }

    void CreateFashionPoint() {
        HOOK(this);
        SceneObject& dots = *n.obj_fashionpt.SceneObject();
        while (dots.ChildCount() < int(fashionlist.size())) dots.Child(0).Copy(&dots);
        for (int i = 0; i < dots.ChildCount(); ++i) dots.Child(i).SetActive(i < int(fashionlist.size()));
    }

    void RefreshFP() {
        HOOK(this);
        for (int i = 0; i < int(fashionlist.size()); ++i)
            SetSprite(&n.obj_fashionpt.SceneObject()->Child(i),
                      i == m_MorloScrollSnap->CurrentElementIndex() ? "common_spr_weaponptselect"
                      : wardrobe::Owned(fashionlist[size_t(i)]->id) ? "common_spr_weaponptopen"
                                                                    : "common_spr_weaponptclose");
    }

    void OnClickFashionItem(SceneObject& card) {
        HOOK(this, card);
        wardrobe::Centre(*m_MorloScrollSnap, card);
    }

    void CenterFashionItem(Ref<SceneObject> card) {
        HOOK(this, card);
        const auto outfit = wardrobe::OutfitOn(card.get());
        if (outfit == centerdata || !std::ranges::count(fashionlist, outfit)) return;
        centerdata = outfit;
        ShowCentenr();
        ChangeBtnStatus();
        RefreshFP();
    }

    void ShowCentenr() {
        HOOK(this);
        if (!centerdata) return;
        n.lbl_fashiondesc.text(centerdata->DescribeByWord());
        m_fashiModelDic().Show(FigureShelf::ModelOf(*Hero(), centerdata.get()), Look());
    }

    // ---- buying and wearing
    void ChangeBtnStatus() {
        HOOK(this);
        wardrobe::ShowButton(
            n.btn_fashionbtn, n.lbl_btnlab, *Hero(), centerdata.get(), [this] { ClickWearFashion(); },
            [this] { ClickUnlockFashion(); });
    }
    void ClickUnlockFashion() {
        HOOK(this);
        wardrobe::AskToUnlock(*centerdata, {this, [this, id = centerdata->id] { SendUnlockFashion(id); }});
    }
    void SendUnlockFashion(int outfitId) {
        HOOK(this, outfitId);
        send::UnlockFashion(outfitId);
    }
    void ClickWearFashion() {
        HOOK(this);
        if (centerdata->id != Hero()->FashionId) send::WearFashion(centerdata->id);
    }

    void FashionBack(Ptr<Tolvan::W5::Net::Request> request) {
        HOOK(this, request);
        if (!Hero()) return;
        ConfigFashionWidget();
        ChangeBtnStatus();
        RefreshFP();
        auto& outfit = Tol::inst().GetExcelData<FashionData>(request->Req->Int32_0);
        if (request->Req->OpCode == OperationCode::UnlockFashion) {
            wardrobe::ShowUnlocked(Grid(), request->Req->Int32_0);
            StartRoutineSafeExt(BlockClickEvent(wardrobe::UnlockSeconds));
        } else if (outfit && outfit == centerdata && asdata && !asdata->dressupAni.empty()) {
            SceneObject* figure = m_fashiModelDic().Find(FigureShelf::ModelOf(*Hero(), outfit.get()));
            PlaySkeletonAni(figure, 0, asdata->dressupAni, false, Look().idle);
        }
    }

private:
    static Ptr<HeroInfo> Hero() { return GetHeroInfo(Tol::inst().dataCache->m_currentHeroId); }
    SceneObject& Grid() const { return *n.obj_fashiongrid.SceneObject(); }
    FigureShelf& m_fashiModelDic() const { return FigureShelf::Of(n.obj_spineParent); }
    FigureShelf::Look Look() const { return FigureShelf::LookOf(asdata.get(), {}, LayerSortingOrder() + 1); }

    // Waits until the cards' template is loaded and the screen has had its first frame.
    Routine Begin() {
        co_await Until([this] { return bool(m_MorloScrollSnap); });
        Tol::inst().OrderHeroList();
        for (auto& hero : Tol::inst().dataCache->m_HeroList()) {
            if (!heroes::Joined(hero)) continue;
            if (hero == Hero()) m_heroIndex = int(m_openHero.size());
            m_openHero.push_back(hero);
        }
        if (Hero())
            ShowDetail();
        else
            Step(0);
    }

    void Step(int index) {
        if (m_roleAdding() || m_openHero.empty()) return;
        m_heroIndex = index;
        Tol::inst().dataCache->m_currentHeroId = m_openHero[size_t(index)]->Id;
        ShowDetail();
    }
};
SCREEN(ChangeFashionMono,
       KEEPS(ChangeFashionMono, asdata, fashionlist, centerdata, m_openHero, m_heroIndex, m_MorloScrollSnap));
