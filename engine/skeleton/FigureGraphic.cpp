#include "engine/skeleton/FigureGraphic.h"

#include "engine/object/Class.h"
#include "engine/object/Time.h"
#include "engine/picture/Sprite.h"

#include <algorithm>

namespace engine {

CLASS(FigureGraphic, Base<Graphic>, Implements<Figure>, Member<&FigureGraphic::skeleton>, Member<&FigureGraphic::skin>,
      Member<&FigureGraphic::animation>, Member<&FigureGraphic::loop>, Member<&FigureGraphic::speed>,
      Member<&FigureGraphic::pose>, Call<&FigureGraphic::Play>, Call<&FigureGraphic::Queue>,
      Call<&FigureGraphic::Wear>);

static std::vector<FigureGraphic*> shown;

void FigureGraphic::OnEnable() {
    Graphic::OnEnable();
    shown.push_back(this);
}
void FigureGraphic::OnDisable() {
    std::erase(shown, this);
    Graphic::OnDisable();
}
void FigureGraphic::PoseAll() {
    for (FigureGraphic* one : shown)
        if (const uint32_t now = one->GetPose().Version(); now != one->drawn_) {
            one->drawn_ = now;
            one->SetDirty();
        }
}

void FigureGraphic::Update() { GetTracks().Advance(Time::Delta()); }

Texture* FigureGraphic::MainTexture() const { return skeleton ? skeleton->Picture()->texture.get() : nullptr; }
void FigureGraphic::BuildMesh(Mesh& mesh) { GetPose().BuildMesh(mesh, color, UnitsPerUnit()); }

} // namespace engine
