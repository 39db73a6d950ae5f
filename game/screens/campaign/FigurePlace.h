// Figures that stand in the places of a screen.
#pragma once
#include "game/framework/base/BaseMono.h"

// One place. Of the figures that are asked for, only the last one stays, whichever of them loads first.
class FigurePlace {
public:
    // `arrived` gets the figure, named like its asset, unless that one stands here already or is on its way.
    void Show(const std::string& model, SceneObject* parent, Action<SceneObject&> arrived) {
        if (wanted_ && *wanted_ == model) return;
        Clear();
        wanted_ = std::make_shared<std::string>(model);
        BaseMono::AddChild(model, parent,
                           [this, wanted = std::weak_ptr(wanted_), arrived](Ref<SceneObject> made, auto&) {
                               if (wanted.expired()) return BaseMono::DestroyEnhance(made.get());
                               made->SetName(*wanted_);
                               figure_ = made;
                               arrived(*made);
                           });
    }
    void Clear() {
        wanted_.reset();
        BaseMono::DestroyEnhance(std::exchange(figure_, nullptr).get());
    }
    SceneObject* Figure() const { return figure_.get(); } // none until it is there

private:
    std::shared_ptr<std::string> wanted_;
    Ref<SceneObject> figure_;
};
