// The scene between a new player's login and the first trial battle. It plays the opening, and then returns control to
// the facade.
#pragma once
#include "game/framework/base/BaseMono.h"

namespace engine {
class Cutscene;
class TextMesh;
} // namespace engine

class OpeningCutScene : public BaseMono {
public:
    static constexpr const char* SceneName = "OpeningCutScene"; // of the scene and of its template
    static void BuildScene();

    void OnCreate() override;
    void Start() override;
    void CutSceneEnd(Ref<SceneObject> inst, const Value::List& param); // runs when the cutscene is loaded
    Routine Begin();
    void OnClickSkip(); // skips to the next section
    void PlayAniDialogEnd();

    std::string movie = "Movie__cn";
    Ref<engine::Cutscene> scene;
    Ref<engine::TextMesh> Text_Skip;
    Ref<engine::Image> Btn_Skip;
};
