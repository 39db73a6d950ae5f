// The place in a screen where one figure stands at a time: a hero, an outfit, a weapon. Figures are loaded by name and
// kept. Whatever order they arrive in, the one asked for last is shown.
//
//   auto& shelf = FigureShelf::Of(n.spine_role);
//   shelf.Want(name), shelf.Prune();   // if the others needn't be kept
//   shelf.Show(name, {.order = LayerSortingOrder() + 1});
//
// A figure's size is that of its drawing, times its own scale and that of the place.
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
        int order = 0;                      // the figure's sorting order, between those of the canvases
        std::string idle = AniConst::IDLE1; // repeats from the moment at which it is shown
    };
    static FigureShelf& Of(const UINode& place);
    static Look LookOf(const ActorshowData* hero, Vector3 at, int order);
    // The asset of a hero with their weapon, in this outfit or in the one they wear. A part without a row is left out.
    static std::string ModelOf(const HeroInfo& hero, const FashionData* outfit = nullptr);
    static void Place(SceneObject& figure, const Look& look); // also works for an effect beside the shelf

    void Want(const std::string& name); // notes in the place's UIData which figure it is to show
    // The present figure stays until the new one has arrived. One that fails to load is requested again the next time.
    void Show(const std::string& name, const Look& look);
    // Destroys all figures but the wanted one if at least `from` are kept, else only hides them.
    void Prune(size_t from = 0);
    void Clear();

    SceneObject* Shown() const { return shown_.get(); } // null if there is none
    SceneObject* Find(const std::string& name) const;   // null for a figure that isn't kept
    bool Loading() const;
    size_t Count() const { return kept_.size(); }

    Action<SceneObject&> onShown; // another figure has taken the place

private:
    struct Kept {
        Ref<SceneObject> figure; // null while it is loading
        Look look;
    };
    const std::string& Wanted() const;
    void Arrived(const std::string& name, SceneObject* figure);
    void Choose();

    OrderedMap<std::string, Kept> kept_;
    Ref<SceneObject> shown_;
};
