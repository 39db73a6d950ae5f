#include "game/ui/widgets/Followers.h"

#include "engine/object/Layers.h"
#include "engine/picture/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/framework/extensions/ScreenExtensions.h"

CLASS(UIFollower, Base<BaseMono>,
      KEEPS(UIFollower, m_trans, m_mainCamera, m_delta, m_pos, m_currentPos, m_currentCanvas));
CLASS(CCTable, Base<Component>, KEEPS(CCTable, cellposition), Call<&CCTable::TimeToRefreshExclaMark>);
CLASS(LayerControl, Base<Component>, KEEPS(LayerControl, layerName), Call<&LayerControl::HideLayer>,
      Call<&LayerControl::ShowLayer>);
CLASS(UpdateClickPostion, Base<Component>,
      KEEPS(UpdateClickPostion, m_tf, m_InstanceID, currentPosition, m_centerPivot, m_sizeDelta),
      Call<&UpdateClickPostion::SetFollower>);
CLASS(UIFocus, Base<Component>, Implements<engine::TapFilter>, Member<&UIFocus::IsFocus>);

// ---- over an object in the world

void UIFollower::SetFollower(Ref<Transform> _tf, Ref<engine::Camera> _camera, Vector3 _v3) {
    HOOK(this, _tf, _camera, _v3);
    m_trans = _tf;
    m_mainCamera = _camera;
    m_delta = _v3;
    Place();
}

void UIFollower::Update() {
    HOOK(this);
    if (m_trans && !(m_trans->Position() == m_pos && GetTransform().Position() == m_currentPos)) Place();
}

void UIFollower::Place() {
    if (!m_trans) return;
    m_pos = m_trans->Position();
    m_currentPos = WorldToUIPosition(m_pos + m_delta);
    GetTransform().SetPosition(m_currentPos);
}

Vector3 UIFollower::WorldToUIPosition(Vector3 _worldPosition) {
    HOOK_RETURN(this, _worldPosition);
    if (!m_currentCanvas) m_currentCanvas = Owner().GetInParents<engine::Canvas>(true);
    return m_currentCanvas ? TolvanEngine::Extensions::CalculatePositionFromTransformToRectTransform(
                                 *m_currentCanvas, _worldPosition, *m_mainCamera)
                           : Vector3();
}

// ---- a stack

void CCTable::TimeToRefreshExclaMark() {
    HOOK(this);
    RefreshGrid();
}

void CCTable::RefreshGrid() {
    HOOK(this);
    cellposition = 0;
    for (Transform* child : GetTransform().Children()) {
        UIRect* cell = child->Owner().Rect();
        if (!cell) continue;
        const Vector2 size = cell->Size();
        cell->SetAnchors({0, 1}, {0, 1});
        cell->SetPivot({0, 1});
        cell->SetSize(size);
        cell->SetAnchoredPosition({0, -cellposition});
        cellposition += size.y;
    }
    Owner().Rect()->SetSizeDelta({0, cellposition});
}

// ---- layers

void LayerControl::HideLayer(const std::string& _layerName) {
    HOOK(this, _layerName);
    if (layerName.empty()) layerName = engine::LayerName(Owner().Layer());
    Owner().SetLayer(engine::LayerOf(_layerName));
}

void LayerControl::ShowLayer(const std::string& _layerName) {
    HOOK(this, _layerName);
    Owner().SetLayer(engine::LayerOf(layerName.empty() ? _layerName : layerName));
}

// ---- over another widget

void UpdateClickPostion::SetFollower(SceneObject& obj) {
    HOOK(this, obj);
    m_tf = obj.Rect();
    Update();
}

void UpdateClickPostion::Update() {
    HOOK(this);
    UIRect* own = Owner().Rect();
    if (!Owner().ActiveInHierarchy() || !m_tf || !own) return;
    const Vector2 size = m_tf->Size();
    if (m_tf->Position() == own->Position() && m_tf->InstanceId() == m_InstanceID && size == m_sizeDelta) return;
    m_InstanceID = m_tf->InstanceId();
    m_sizeDelta = size;
    m_centerPivot = own->Pivot() - m_tf->Pivot();
    own->SetPosition(m_tf->Position());
    own->SetSize(size);
    currentPosition = own->LocalPosition();
    if (!(m_centerPivot == Vector2())) {
        currentPosition += Vector3(size.x * m_centerPivot.x, size.y * m_centerPivot.y);
        own->SetLocalPosition(currentPosition);
    }
    if (SceneObject* parent = Owner().Parent()) parent->Send("SetAllDirty");
}
