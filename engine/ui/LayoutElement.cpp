#include "engine/ui/LayoutElement.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/ui/Layout.h"

namespace engine {

void LayoutElement::SetPreferredWidth(float value) {
    preferredWidth = value;
    SetChanged();
}
void LayoutElement::SetPreferredHeight(float value) {
    preferredHeight = value;
    SetChanged();
}
void LayoutElement::SetMinHeight(float value) {
    minHeight = value;
    SetChanged();
}
void LayoutElement::SetChanged() {
    ++UIRect::changes.sizes; // the group above may have to skip it from now on
    if (UIRect* rect = Owner().Rect()) Layout::Mark(*rect);
}

CLASS(LayoutElement, Base<Component>, Implements<Measured>, Member<&LayoutElement::ignoreLayout>,
      Member<&LayoutElement::minWidth>, Member<&LayoutElement::minHeight>, Member<&LayoutElement::preferredWidth>,
      Member<&LayoutElement::preferredHeight>, Member<&LayoutElement::flexibleWidth>,
      Member<&LayoutElement::flexibleHeight>, Member<&LayoutElement::priority>);

} // namespace engine
