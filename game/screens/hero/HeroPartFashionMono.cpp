// The tab of the hero screen with a hero's outfits on a carousel. The figure tries on the one in the middle.
#include "engine/base/Sort.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/HeroInfo.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/hero/BaseHeroPart.h"
#include "game/screens/hero/HeroPanelMono.h"
#include "game/screens/hero/Wardrobe.h"
#include "game/ui/kit/FigureShelf.h"
#include "game/ui/widgets/MorloScrollSnap.h"

WIDGET_MAP(Hero_FashionpartNode, "Hero_FashionPart", obj_fashionscroll, obj_fashiongrid, lbl_currentDesc, btn_ok,
           lbl_btnContent, obj_spinemask, center);

class HeroPartFashionMono : public HeroPart<Hero_FashionpartNode> {
public:
    Ptr<FashionData> m_currentFashion; // in the middle
    Ref<MorloScrollSnap> m_MorloScrollSnap;

    void OnCreate() override {
        HOOK(this);
        HeroPart::OnCreate();
        for (auto code : {OperationCode::EquipFashion, OperationCode::UnlockFashion})
            reply(code, [this](auto request) { FashionBack(request); });
        m_MorloScrollSnap = GetSafeComponent<MorloScrollSnap>(*n.obj_fashionscroll.SceneObject());
        m_MorloScrollSnap->OnSnapCenter = {this, [this](Ref<SceneObject> card) { CenterFashionItem(card); }};
    }

    void RefreshShow(int heroID) override {
        HOOK(this, heroID);
        HeroPart::RefreshShow(heroID);
        ShowList(true);
    }

    // `fix` moves the worn outfit to the middle.
    void ShowList(bool fix) {
        HOOK(this, fix);
        auto outfits = wardrobe::OutfitsOf(m_currentHeroID);
        engine::SortBy(outfits, [](auto& row) { return row->seqencing; });
        SceneObject& grid = *n.obj_fashiongrid.SceneObject();
        int worn = 0;
        for (int i = 0; i < int(outfits.size()); ++i) {
            const auto card = i < grid.ChildCount() ? Ref<SceneObject>(&grid.Child(i))
                                                    : AddChildSync(ChangefashionitemNode::Asset, &grid);
            ShowDetail(card, outfits[size_t(i)]);
            if (outfits[size_t(i)]->id == m_heroInfo()->FashionId) worn = i;
        }
        for (int i = int(outfits.size()); i < grid.ChildCount(); ++i) grid.Child(i).SetActive(false);

        if (outfits.empty()) return CenterFashionItem(nullptr);
        if (!fix) return CenterFashionItem(m_MorloScrollSnap->CurrentElement());
        m_currentFashion = outfits[size_t(worn)];
        wardrobe::Jump(*m_MorloScrollSnap, grid, worn);
    }

    void ShowDetail(Ref<SceneObject> card, Ptr<FashionData> row) {
        HOOK(this, card, row);
        wardrobe::ShowCard(*card, row, row->NameByQualityWord(), [this, card] { OnClickFashionItem(*card); });
    }

    void CenterFashionItem(Ref<SceneObject> card) {
        HOOK(this, card);
        const auto outfit = wardrobe::OutfitOn(card.get());
        if (m_currentFashion && outfit && outfit != m_currentFashion && outfit->sound) SoundPlay(outfit->sound);
        m_currentFashion = outfit;
        n.lbl_currentDesc.text(outfit ? outfit->DescribeByWord() : "");
        RefreshBtnShow();
        // A late answer redraws the tab even while it is hidden; then it must leave the figure alone.
        if (heroPanelMono && outfit && Owner().Active())
            heroPanelMono->ChangeRoleModel(FigureShelf::ModelOf(*m_heroInfo(), outfit.get()));
    }

    void RefreshBtnShow() {
        HOOK(this);
        wardrobe::ShowButton(
            n.btn_ok, n.lbl_btnContent, *m_heroInfo(), m_currentFashion.get(), [this] { ClickWearFashion(); },
            [this] { ClickUnlockFashion(); });
    }

    void OnClickFashionItem(SceneObject& card) {
        HOOK(this, card);
        wardrobe::Centre(*m_MorloScrollSnap, card);
    }

    void ClickUnlockFashion() {
        HOOK(this);
        wardrobe::AskToUnlock(*m_currentFashion, {this, [this, id = m_currentFashion->id] { SendUnlockFashion(id); }});
    }

    void SendUnlockFashion(int outfitId) {
        HOOK(this, outfitId);
        send::UnlockFashion(outfitId);
    }

    void ClickWearFashion() {
        HOOK(this);
        if (m_currentFashion->id != m_heroInfo()->FashionId) send::WearFashion(m_currentFashion->id);
    }

    void FashionBack(Ptr<Tolvan::W5::Net::Request> request) {
        HOOK(this, request);
        auto& outfit = Tol::inst().GetExcelData<FashionData>(request->Req->Int32_0);
        if (!outfit) return;
        if (request->Req->OpCode == OperationCode::UnlockFashion) {
            wardrobe::ShowUnlocked(*n.obj_fashiongrid.SceneObject(), outfit->id);
            StartRoutineSafeExt(BlockClickEvent(wardrobe::UnlockSeconds));
            Invoke([this] { ShowList(false); }, wardrobe::UnlockSeconds);
        } else {
            if (heroPanelMono && heroPanelMono->m_heroInfo()->Id == outfit->hero) {
                if (!Owner().Active()) heroPanelMono->ShowCurrentModel(); // another tab still shows the old one
                heroPanelMono->PlayFashionAni();
            }
            ShowList(false);
        }
        if (outfit->sound) SoundPlay(outfit->sound);
    }
};
CLASS(HeroPartFashionMono, Base<BaseHeroPart>, KEEPS(HeroPartFashionMono, m_currentFashion, m_MorloScrollSnap));
