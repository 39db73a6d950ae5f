#include "engine/skeleton/BoneFollower.h"

#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/Transform.h"
#include "engine/skeleton/FigureGraphic.h"
#include "engine/skeleton/FigureRenderer.h"

namespace engine {

CLASS(BoneFollower, Base<Component>, Member<&BoneFollower::figure>, Member<&BoneFollower::bone>,
      Member<&BoneFollower::followsRotation>);

static std::vector<BoneFollower*> following;

void BoneFollower::OnEnable() { following.push_back(this); }
void BoneFollower::OnDisable() { std::erase(following, this); }

void BoneFollower::Bind(Component* newFigure, std::string newBone) {
    figure = newFigure;
    bone = std::move(newBone);
    if (ActiveAndEnabled()) Follow();
}

void BoneFollower::Follow() {
    Figure* followed = figure ? As<Figure>(figure.get()) : nullptr;
    Vector3 place;
    float turn = 0;
    if (!followed || !followed->FindBone(bone, place, turn)) return;
    GetTransform().SetPosition(place);
    if (followsRotation) {
        const Vector3 scale = figure->GetTransform().WorldScale(); // a mirrored figure turns the other way
        GetTransform().SetRotation(figure->GetTransform().Rotation() *
                                   Quaternion::Euler({0, 0, scale.x * scale.y < 0 ? -turn : turn}));
    }
}

void BoneFollower::FollowAll() {
    for (BoneFollower* one : following) one->Follow();
}

// A figure may follow another one's bone, so followers are placed before meshes are built.
static void PoseAll() {
    FigureRenderer::PlayHidden();
    BoneFollower::FollowAll();
    FigureGraphic::PoseAll();
}
[[maybe_unused]] static const bool inFrame = [] {
    Game::SetPhase(Phase::Pose, PoseAll);
    return true;
}();

} // namespace engine
