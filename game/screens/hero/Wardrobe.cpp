#include "game/screens/hero/Wardrobe.h"

#include "engine/ui/Layout.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/screens/hero/HeroRules.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/MorloScrollSnap.h"
#include "game/ui/widgets/UIData.h"

namespace wardrobe {

enum {
    UnlockWord = 80220001,
    OwnedWord = 80220002,
    WornWord = 80220003,
    WearWord = 80220004,
    BuyItWord = 80220005,
    TooFewTicketsWord = 80220006,
    NotForTicketsWord = 80150075,
    YoursWord = 80270007,
};

std::vector<Ptr<FashionData>> OutfitsOf(int heroId) {
    return heroes::Rows<FashionData>(
        [=](auto& row) { return row.hero == heroId && Tol::VersionOpen(row.versionOpen); });
}

bool Owned(int outfitId) { return DataCenter::Instance()->Fashions.contains(outfitId); }

int Tickets() { return DataCenter::Instance()->GetXCount(Tol::FashionGoldID, false); }

int Price(const FashionData& outfit) {
    for (auto& [item, count] : BaseData::SplitToInt32Dict(outfit.exchange, '|', '*'))
        if (item == Tol::FashionGoldID) return count;
    return 0;
}

void ShowCard(SceneObject& card, const Ptr<FashionData>& outfit, const std::string& name, Action<> click) {
    auto& n = BaseNode::Of<ChangefashionitemNode>(card);
    card.SetActive(true);
    BaseMono::GetUIData(card).m_itemId = outfit->id;
    UIEventListener::Get(card, false).onClick = [click](SceneObject&) { click(); };
    n.spr_fashioncard.freshSprite(outfit->fashion);
    n.lbl_fashionname.text(name);

    const bool owned = Owned(outfit->id), sold = !owned && !outfit->exchange.empty();
    const int note = owned ? OwnedWord : outfit->description;
    n.lbl_buyfashionticket.show(sold).text(std::to_string(Price(*outfit)));
    n.lbl_havefashion.show(!sold).text(note ? Tol::inst().Word(note) : "");
    n.ui_eff_weaponcock.show(!owned);
    if (!owned) BaseMono::PlayUISkeletonAni(n.ui_eff_weaponcock.SceneObject().get(), 0, "loop", true);
}

Ptr<FashionData> OutfitOn(SceneObject* card) {
    return Tol::inst().GetExcelData<FashionData>(card ? BaseMono::GetUIData(*card).m_itemId : 0);
}

void Centre(MorloScrollSnap& carousel, SceneObject& card) {
    if (carousel.CurrentElement() != &card) carousel.ForceSnapToElement(carousel.GetElementIndex(&card), true);
}

void Jump(MorloScrollSnap& carousel, SceneObject& grid, int place) {
    engine::Layout::Now(*grid.Rect());
    carousel.RefreshAll();
    carousel.StartingIndex = place; // used if the carousel hasn't had its first frame yet
    carousel.ForceSnapToElement(place, false);
}

void ShowButton(const UINode& button, const UINode& label, const HeroInfo& hero, const FashionData* outfit,
                Action<> wear, Action<> unlock) {
    button.show(outfit != nullptr);
    if (!outfit) return;
    const bool worn = outfit->id == hero.FashionId;
    button.grey(worn);
    label.text(worn ? WornWord : Owned(outfit->id) ? WearWord : UnlockWord);
    if (worn)
        UIEventListener::Remove(*button.SceneObject());
    else
        button.click(Owned(outfit->id) ? wear : unlock);
}

void AskToUnlock(const FashionData& outfit, Action<> confirmed) {
    if (outfit.exchange.empty()) return BaseMono::TextTips(NotForTicketsWord);
    if (Tickets() < Price(outfit)) return BaseMono::TextTips(TooFewTicketsWord);
    BaseMono::TextTips(BuyItWord, 0, std::move(confirmed), 0, 0, {Price(outfit)});
}

void ShowUnlocked(SceneObject& grid, int outfitId) {
    BaseMono::FeedBackTips(YoursWord);
    for (int i = 0; i < grid.ChildCount(); ++i)
        if (SceneObject& card = grid.Child(i); card.Active() && BaseMono::GetUIData(card).m_itemId == outfitId) {
            const auto lock = BaseNode::Of<ChangefashionitemNode>(card).ui_eff_weaponcock.SceneObject();
            BaseMono::PlayUISkeletonAni(lock.get(), 0, "in", false);
        }
}

} // namespace wardrobe
