// The place in a screen where one figure stands at a time: a hero, an outfit, a weapon. Figures are loaded by name and
// kept, and whichever of them arrives first, the one that was asked for last is seen.
//
//   auto& shelf = FigureShelf::Of(n.spine_role);
//   shelf.Want(name), shelf.Prune();   // if the others needn't be kept
//   shelf.Show(name, {.order = LayerSortingOrder() + 1});
//
// A figure is as large as it is drawn, times its own scale and that of the place.
#pragma once
#include "game/framework/base/BaseMono.h"
#include "game/framework/base/Constants.h"

class HeroInfo;
class UINode;
struct ActorshowData;
struct FashionData;

class FigureShelf : public BaseMono {
public:
    struct Look {
        Vector3 at;
        float scale = 1;
        int order = 0;                      // between the canvases
        std::string idle = AniConst::IDLE1; // repeats from the moment at which it is shown
    };
    static FigureShelf& Of(const UINode& place);
    static Look LookOf(const ActorshowData* hero, Vector3 at, int order);
    // The asset of a hero with their weapon, in this outfit or in the one they wear. What has no row is left out.
    static std::string ModelOf(const HeroInfo& hero, const FashionData* outfit = nullptr);
    static void Place(SceneObject& figure, const Look& look); // also for an effect beside the shelf

    void Want(const std::string& name); // notes in the place's UIData which figure it is to show
    // The one that stands there stays until the new one has arrived. One that fails to load is asked for again the next
    // time.
    void Show(const std::string& name, const Look& look);
    // Destroys all but the wanted one if there are at least so many, else hides them.
    void Prune(size_t from = 0);
    void Clear();

    SceneObject* Shown() const { return shown_.get(); } // or none
    SceneObject* Find(const std::string& name) const;   // none for a figure that isn't kept
    bool Loading() const;
    size_t Count() const { return kept_.size(); }

    Action<SceneObject&> onShown; // another figure has taken the place

private:
    struct Kept {
        Ref<SceneObject> figure; // none while it is on its way
        Look look;
    };
    const std::string& Wanted() const;
    void Arrived(const std::string& name, SceneObject* figure);
    void Choose();

    OrderedMap<std::string, Kept> kept_;
    Ref<SceneObject> shown_;
};
