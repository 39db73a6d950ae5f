// Keeps its object where a bone of a figure is, from the frame in which it is bound. The object may be anywhere in the
// tree.
//
//   sign.GetOrAdd<BoneFollower>().Bind(&body, "head");
#pragma once
#include "engine/object/Component.h"
#include "engine/skeleton/Figure.h"

#include <string>

namespace engine {

class BoneFollower : public Component {
public:
    Ref<Component> figure; // a FigureRenderer or FigureGraphic
    std::string bone;
    bool followsRotation = false;

    void Bind(Component* newFigure, std::string newBone);
    void Follow(); // moves there at once

    void OnEnable() override;
    void OnDisable() override;
    static void FollowAll();
};

} // namespace engine
