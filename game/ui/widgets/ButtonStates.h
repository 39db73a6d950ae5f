// How buttons and other widgets look when they are chosen, locked or can't be used.
#pragma once
#include "engine/input/Handlers.h"
#include "game/framework/base/BaseMono.h"

namespace engine {
class Graphic;
class Image;
class Material;
class Sprite;
} // namespace engine

namespace TolvanEngine {

// Turns widgets grey, except for TextMesh texts and widgets with a material of their own.
struct UIGrayScaleHelper {
    static Held<engine::Material> UIGrayScaleMaterial();
    static void SetDefaultUIGrayScale(engine::Graphic& _Graphic, bool isEnable, bool changeAllChild = false);
    static void SetDefaultUIGrayScale(Transform& _Graphic, bool isEnable, bool changeAllChild = false);
};

} // namespace TolvanEngine

class BtnState : public Component { // an active button shows another object and can't be clicked
public:
    Ref<SceneObject> m_activeBtn;
    Ref<engine::Image> m_btn;

    void ActiveShow(bool _isActive);
    void OnCreate() override;
};

class BtnImageState : public BaseMono { // a picture for each state; a missing one changes nothing
public:
    Ref<engine::Image> self;
    Held<engine::Sprite> m_normal, m_active, m_lock;

    void ActiveShow(bool _active);
    void Lock();
};

class ToggleChildExt;

class ToggleExt : public Component { // a group of images; the one clicked last is chosen
public:
    std::vector<Ref<ToggleChildExt>> m_list;

    void Reg(ToggleChildExt& _child);
    void OnClick(ToggleChildExt& _child); // hidden ones stay as they are
};

class ToggleChildExt : public Component, public engine::ClickHandler {
public:
    Ref<ToggleExt> m_toggleGroup;
    Ref<SceneObject> m_activeBtn; // shown on the chosen one
    Ref<engine::Image> m_btn;

    void ShowActive(bool _isActive);
    void OnPointerClick(engine::PointerEvent& event) override;
    void OnCreate() override;
};
