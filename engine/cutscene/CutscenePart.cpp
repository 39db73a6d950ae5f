#include "engine/cutscene/CutscenePart.h"

#include "engine/cutscene/Cutscene.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

#include <algorithm>

namespace engine {

CLASS(CutsceneGroup, Base<Component>, Member<&CutsceneGroup::actor>);
CLASS(CutscenePart, Base<Component>);
CLASS(CutsceneTrack, Base<CutscenePart>);
CLASS(CutsceneClip, Base<CutscenePart>, Member<&CutsceneClip::start>, Member<&CutsceneClip::length>,
      Member<&CutsceneClip::blendIn>, Member<&CutsceneClip::blendOut>);

SceneObject* CutscenePart::Actor() const {
    auto* group = Owner().GetInParents<CutsceneGroup>(true);
    return group ? group->actor.get() : nullptr;
}
Cutscene& CutscenePart::GetCutscene() const { return *Checked(Owner().GetInParents<Cutscene>(true)); }

float CutsceneClip::Weight(float time) const {
    if (time < 0 || time > length) return 0;
    float weight = 1;
    if (blendIn > 0) weight = std::min(weight, time / blendIn);
    if (blendOut > 0) weight = std::min(weight, (length - time) / blendOut);
    return weight;
}

CutsceneTrack* CutsceneClip::Track() const {
    CutsceneTrack* before = nullptr;
    for (Component* component : Owner().Components()) {
        if (component == this) break;
        if (auto* track = As<CutsceneTrack>(component)) before = track;
    }
    if (before) return before;
    return Owner().Parent() ? Owner().Parent()->GetInParents<CutsceneTrack>(true) : nullptr;
}

Vector3 SpacedPoint::ToWorld(const CutscenePart& asking) const {
    const SceneObject& from = space ? *space : asking.GetCutscene().Owner();
    return from.GetTransform().ToWorld(point);
}

} // namespace engine
