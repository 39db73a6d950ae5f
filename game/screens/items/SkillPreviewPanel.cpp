#include "game/screens/items/SkillPreviewPanel.h"

#include "engine/cutscene/Cutscene.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Texture.h"
#include "engine/ui/RawImage.h"
#include "game/screens/shop/BoxShopMonoNew.h"
#include "game/ui/stack/GUIScreenManager.h"

SCREEN(SkillPreviewPanel, KEEPS(SkillPreviewPanel, m_promotionalVideo, m_cutscene_Obj));

using engine::Cutscene;

void SkillPreviewPanel::Start() {
    HOOK(this);
    n.btn_close.click([this] { CloseThis(); });
    if (!m_promotionalVideo.empty()) ShowCutscene(m_promotionalVideo);
}

Held<engine::Texture> SkillPreviewPanel::m_CutsceneRT() {
    HOOK_RETURN(this);
    auto* window = n.raw_cutscene ? n.raw_cutscene.SceneObject()->Get<engine::RawImage>() : nullptr;
    return window ? window->texture : nullptr;
}

void SkillPreviewPanel::ShowCutscene(const std::string& name) {
    HOOK(this, name);
    // All cutscenes share one camera.
    if (auto* shop = dynamic_cast<BoxShopMonoNew*>(GUIScreenManager::GetScreenFromName("BoxShopPanel").get()))
        shop->DestoryCutscene();
    DestoryCutscene();
    AddChild(name, nullptr, [self = Ref<SkillPreviewPanel>(this)](Ref<SceneObject> loaded, const Value::List&) {
        if (self && !self->closing_)
            self->Play(*loaded);
        else
            engine::DestroyNow(loaded.get());
    });
}

void SkillPreviewPanel::Play(SceneObject& cutscene) {
    DestoryCutscene();
    m_cutscene_Obj = &cutscene;
    auto* player = cutscene.GetInChildren<Cutscene>(true);
    if (!player) return;
    player->Play(0, player->Length(), true, true);
    Cutscene::Director().target = m_CutsceneRT();
}

void SkillPreviewPanel::DestoryCutscene() {
    HOOK(this);
    const auto cutscene = std::exchange(m_cutscene_Obj, nullptr);
    if (!cutscene) return;
    if (auto* player = cutscene->GetInChildren<Cutscene>(true)) player->Stop();
    engine::DestroyNow(cutscene.get());
}

void SkillPreviewPanel::OnClosing() {
    HOOK(this);
    closing_ = true;
    DestoryCutscene();
    Screen::OnClosing();
}

void SkillPreviewPanel::OnDestroy() {
    HOOK(this);
    DestoryCutscene();
    Screen::OnDestroy();
}
