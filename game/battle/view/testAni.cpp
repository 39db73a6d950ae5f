#include "game/battle/view/testAni.h"

#include "engine/cutscene/MotionStates.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"

using engine::Ease;
using engine::Tween;

CLASS(testAni, Base<BaseMono>, KEEPS(testAni, mapcam, finishact), Member<&testAni::camwig>, Member<&testAni::farimg>,
      Member<&testAni::midimg>, Member<&testAni::charwig1>, Member<&testAni::charwig2>, Member<&testAni::charwig3>,
      Member<&testAni::charwig4>, Member<&testAni::constmovex>, Member<&testAni::constmovey>,
      Member<&testAni::consttime>);

static constexpr float PlaneDepth = 40, RunInGap = 0.2f, RunInTime = 1.5f;
static constexpr int FirstRunnerOrder = 33;

void testAni::Start() {
    HOOK(this);
    CheckIfEmpty();
}

void testAni::CheckIfEmpty() {
    HOOK(this);
    if (camwig) mapcam = camwig->Get<engine::Camera>();
    const std::pair<Ref<SceneObject>, const char*> needed[] = {{camwig, "nearground"}, {farimg, "farimg"},
                                                               {charwig1, "charwig1"}, {charwig2, "charwig2"},
                                                               {charwig3, "charwig3"}, {charwig4, "charwig4"}};
    for (auto& [object, name] : needed)
        if (!object) engine::LogWarning("{0} is null", name);
}

void testAni::DoFA(Action<> act) {
    HOOK(this, act);
    finishact = std::move(act);
    PlayAni();
}

void testAni::PlayAni() {
    HOOK(this);
    Invoke(Action<>::Of<&testAni::HideCharOut>(this), 1);
    if (auto* motions = Owner().Get<engine::MotionStates>()) {
        motions->SetEnabled(true);
        motions->ResetTrigger("Move");
        motions->SetTrigger("Move");
    }
    const auto finish = Action<>::Of<&testAni::FinishAction>(this);
    if (!farimg) return Invoke(finish, consttime); // the battle goes on without a scroll

    const Vector3 from = farimg->GetTransform().LocalPosition();
    auto scroll = [&](SceneObject& plane, float factor) {
        const Vector3 to{from.x - factor * constmovex, from.y - factor * constmovey, PlaneDepth};
        return Tween::LocalPosition(plane, to, consttime).Ease(Ease::Linear);
    };
    if (midimg) scroll(*midimg, 1.5f);
    scroll(*farimg, 1).OnComplete(finish);
}

void testAni::HideCharOut() {
    HOOK(this);
    Tol& tol = Tol::inst();
    tol.battleManager->ShowAllInitChange();
    tol.nodeManager->DestroyTemp();
    int index = -1;
    for (RoleNews* hero : tol.battleManager->RoleNewsList()) {
        ++index;
        Ref<RoleMono> view = hero->m_roleMono;
        if (view) view->ReadyRunInBattle();
        SceneObject* holder = camwig ? camwig->FindInTree(Format("charwig{0}", index)) : nullptr;
        if (!holder) continue;

        const std::string run = hero->GetAniName(AniType::RUN1);
        if (view && view->body) {
            SceneObject& runner = view->body->Copy(holder);
            runner.GetTransform().SetLocalEuler({0, 0, 0}); // she may have faced left at the end of the last wave
            BodyInit(&runner, run, index);
            continue;
        }
        const float size = hero->actorShow->battleModelSize > 0 ? hero->actorShow->battleModelSize : 1;
        auto arrived = [this, run, index, size](Ref<SceneObject> model, const Value::List&) {
            model->GetTransform().SetLocalScale({size, size, 1});
            BodyInit(model, run, index);
        };
        AddChild(hero->modelName, holder, {this, arrived});
    }
}

void testAni::BodyInit(Ref<SceneObject> inst, const std::string& runAniName, int index) {
    HOOK(this, inst, runAniName, index);
    inst->GetTransform().SetLocalPosition({0, 0, 0});
    if (auto* renderer = inst->Get<engine::Renderer>()) renderer->order = index + FirstRunnerOrder;
    PlaySkeletonAni(inst.get(), 0, runAniName, true);
}

void testAni::FinishAction() {
    HOOK(this);
    for (auto& holder : {charwig1, charwig2, charwig3, charwig4}) DestroyAllChild(holder.get());
    TwCharIn();
}

void testAni::TwCharIn() {
    HOOK(this);
    Transform& camera = Tol::inst().battleCenter->mainCamera->GetTransform();
    if (camera.LocalPosition() != Vector3{0, 0, 0}) Tween::LocalPosition(camera, {0, 0, 0}, 0.2f).Ease(Ease::Linear);
    const auto heroes = Tol::inst().battleManager->RoleNewsList();
    for (size_t i = 0; i < heroes.size(); ++i)
        if (auto view = heroes[i]->m_roleMono) view->StartRunInBattle(float(i) * RunInGap);
    Invoke(Action<>::Of<&testAni::TwCameraSize>(this), (float(heroes.size()) - 1) * RunInGap + RunInTime);
}

void testAni::TwCameraSize() {
    HOOK(this);
    std::exchange(finishact, {})();
}
