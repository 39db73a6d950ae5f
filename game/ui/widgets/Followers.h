// Small components that keep an object where it belongs.
#pragma once
#include "engine/ui/Taps.h"
#include "game/framework/base/BaseMono.h"

namespace engine {
class Camera;
class Canvas;
} // namespace engine

class UIFollower : public BaseMono { // a widget over an object in the world: names over units
public:
    Ref<Transform> m_trans;           // what it follows
    Ref<engine::Camera> m_mainCamera; // the camera that sees m_trans
    Vector3 m_delta;                  // in the world's units
    Vector3 m_pos, m_currentPos;      // where the object and the widget were when it was last placed
    Ref<engine::Canvas> m_currentCanvas;

    void SetFollower(Ref<Transform> _tf, Ref<engine::Camera> _camera, Vector3 _v3 = {});
    Vector3 WorldToUIPosition(Vector3 _worldPosition);
    void Update() override;

private:
    void Place();
};

class CCTable : public Component { // stacks its children downwards and becomes as high as they are together
public:
    float cellposition = 0;

    void TimeToRefreshExclaMark();
    void RefreshGrid();
};

class LayerControl : public Component { // hides its object on another layer
public:
    std::string layerName; // the layer that it was on at first

    void HideLayer(const std::string& _layerName);
    void ShowLayer(const std::string& _layerName); // moves it back, or to `_layerName` if it was never hidden
};

class UpdateClickPostion : public Component { // covers another widget exactly, wherever that goes
public:
    Ref<UIRect> m_tf;
    int m_InstanceID = 0; // of the one it covered last
    Vector3 currentPosition;
    Vector2 m_centerPivot, m_sizeDelta;

    void SetFollower(SceneObject& obj);
    void Update() override;
};

class UIFocus : public Component, public engine::TapFilter { // takes taps only while it has the focus
public:
    bool IsFocus = false;
    bool TakesTap(Vector2) const override { return IsFocus; }
};
