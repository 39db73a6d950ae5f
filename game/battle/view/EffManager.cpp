#include "game/battle/view/EffManager.h"

#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffLiveMono.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/Constants.h"

CLASS(EffManager, Base<BaseMono>, Call<&EffManager::PlayEff>);

void EffManager::PlayEff(EffInfo* effInfo) {
    HOOK(this, effInfo);
    if (!effInfo || !effInfo->m_effData) return;
    if (effInfo->m_inst) return EffComplete(effInfo);
    if (effInfo->m_modelName.empty() || (effInfo->parent.WasSet() && !effInfo->parent)) return;
    effInfo->isEnded = false;
    AddChild(effInfo->m_modelName, effInfo->parent.get(), Tol::LoadDelegate::Of<&EffManager::AddEffEnd>(this),
             {effInfo});
}

void EffManager::AddEffEnd(Ref<SceneObject> inst, const Value::List& param) {
    HOOK(this, inst, param);
    auto* effInfo = param.at(0).To<EffInfo*>(); // null if its battle is over
    if (!effInfo || effInfo->isEnded || effInfo->m_inst) return DestroyEnhance(inst.get());
    effInfo->m_inst = inst;
    EffComplete(effInfo);
}

void EffManager::EffComplete(EffInfo* effInfo) {
    HOOK(this, effInfo);
    if (!effInfo || !effInfo->m_inst) return;
    SceneObject& copy = *effInfo->m_inst;
    const EffData& row = *effInfo->m_effData;
    copy.GetTransform().SetLocalEuler({0, 0, 0});
    copy.GetTransform().SetLocalScale({row.scale, row.scale, row.scale});
    copy.GetOrAdd<EffLiveMono>().SetEffInfo(effInfo);
    effInfo->Play();
    effInfo->Order();
    effInfo->BoneFollower();

    if (effInfo->m_modelName.find("ui_") != std::string::npos)
        Setlayer(copy, LayerConst::UI);
    else if (row.display == 0)
        for (SceneObject* object : copy.Tree()) Setlayer(*object, LayerConst::Terrain);
    effInfo->InstComplete();
}
