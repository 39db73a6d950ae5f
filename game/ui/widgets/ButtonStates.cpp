#include "game/ui/widgets/ButtonStates.h"

#include "engine/input/PointerEvent.h"
#include "engine/picture/Material.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Image.h"
#include "game/framework/base/TolvanExtensions.h"

using engine::Graphic;
using engine::Image;
using engine::Material;

CLASS(BtnState, Base<Component>, KEEPS(BtnState, m_btn), Member<&BtnState::m_activeBtn>, Call<&BtnState::ActiveShow>);
CLASS(BtnImageState, Base<BaseMono>, Member<&BtnImageState::self>, Member<&BtnImageState::m_normal>,
      Member<&BtnImageState::m_active>, Member<&BtnImageState::m_lock>, Call<&BtnImageState::ActiveShow>,
      Call<&BtnImageState::Lock>);
CLASS(ToggleExt, Base<Component>, KEEPS(ToggleExt, m_list));
CLASS(ToggleChildExt, Base<Component>, KEEPS(ToggleChildExt, m_btn), Implements<engine::ClickHandler>,
      Member<&ToggleChildExt::m_toggleGroup>, Member<&ToggleChildExt::m_activeBtn>);

// ---- grey

namespace TolvanEngine {

Held<Material> UIGrayScaleHelper::UIGrayScaleMaterial() {
    static const auto& gray = // never destroyed, as widgets may use it until the program ends
        *new Held<Material>(engine::MakeAsset<Material>("UI Gray Scale", "UI/Default-GrayScale"));
    return gray;
}

static void SetGray(Graphic& graphic, bool gray) {
    if (dynamic_cast<engine::TextMesh*>(&graphic)) return;
    const auto shared = UIGrayScaleHelper::UIGrayScaleMaterial();
    if (!gray && graphic.material == shared) graphic.SetMaterial(nullptr);
    if (gray && (!graphic.material || graphic.material->name == Material::DefaultUI()->name))
        graphic.SetMaterial(shared);
}

static void SetGrayBelow(SceneObject& object, bool gray) {
    for (auto* graphic : object.GetAllInChildren<Graphic>(true)) SetGray(*graphic, gray);
}

void UIGrayScaleHelper::SetDefaultUIGrayScale(Graphic& _Graphic, bool isEnable, bool changeAllChild) {
    if (changeAllChild) SetGrayBelow(_Graphic.Owner(), isEnable);
    SetGray(_Graphic, isEnable);
}

void UIGrayScaleHelper::SetDefaultUIGrayScale(Transform& _Graphic, bool isEnable, bool changeAllChild) {
    if (changeAllChild) SetGrayBelow(_Graphic.Owner(), isEnable);
    if (auto* graphic = _Graphic.Owner().Get<Graphic>()) SetGray(*graphic, isEnable);
}

} // namespace TolvanEngine

// ---- buttons

static void ShowChosen(const Ref<Image>& image, const Ref<SceneObject>& mark, bool chosen) {
    if (image) image->SetTakesTaps(!chosen);
    TolvanExtensions::SetActiveCheck(mark, chosen);
}

void BtnState::OnCreate() {
    HOOK(this);
    m_btn = Owner().Get<Image>();
}
void BtnState::ActiveShow(bool _isActive) {
    HOOK(this, _isActive);
    ShowChosen(m_btn, m_activeBtn, _isActive);
}

void BtnImageState::ActiveShow(bool _active) {
    HOOK(this, _active);
    if (auto& sprite = _active ? m_active : m_normal; self && sprite) self->SetSprite(sprite);
}
void BtnImageState::Lock() {
    HOOK(this);
    if (self && m_lock) self->SetSprite(m_lock);
}

// ---- one of several

void ToggleExt::Reg(ToggleChildExt& _child) {
    HOOK(this, _child);
    if (std::ranges::find(m_list, &_child) == m_list.end()) m_list.push_back(&_child);
}

void ToggleExt::OnClick(ToggleChildExt& _child) {
    HOOK(this, _child);
    for (auto& one : std::vector(m_list))
        if (one && one->Owner().ActiveInHierarchy()) one->ShowActive(one == &_child);
}

void ToggleChildExt::OnCreate() {
    HOOK(this);
    m_btn = Owner().Get<Image>();
    if (m_toggleGroup) m_toggleGroup->Reg(*this);
}

void ToggleChildExt::ShowActive(bool _isActive) {
    HOOK(this, _isActive);
    ShowChosen(m_btn, m_activeBtn, _isActive);
}

void ToggleChildExt::OnPointerClick(engine::PointerEvent& event) {
    HOOK(this, event);
    if (m_toggleGroup) m_toggleGroup->OnClick(*this);
}
