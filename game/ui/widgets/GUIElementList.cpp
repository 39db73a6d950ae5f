#include "game/ui/widgets/GUIElementList.h"

#include "engine/content/SpawnPool.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Dropdown.h"
#include "engine/ui/widgets/InputField.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/utils/Pools.h"

CLASS(GUIElementList, Base<Component>, KEEPS(GUIElementList, m_element_pool, m_elements),
      Member<&GUIElementList::elementTemplate>, Member<&GUIElementList::maxElementCount>, Call<&GUIElementList::Resize>,
      Call<&GUIElementList::ClearElements>);
CLASS(GUIElement_Field, Base<Component>);
CLASS(GUIElementListFilter, Base<Component>,
      KEEPS(GUIElementListFilter, m_Element_Template, m_Dropdown_SearchFieldType, m_InputField_SearchField,
            m_Button_AddElement, m_elements, m_Filter_Elements),
      Call<&GUIElementListFilter::UpdateFilterElements>);

// ---- the list

void GUIElementList::OnCreate() {
    if (m_element_pool || !elementTemplate) return;
    SceneObject& source = *elementTemplate;
    m_element_pool = &engine::SpawnPool::Make(Owner(), Format("{0}{1}", source.Name(), InstanceId()));
    m_element_pool->Prepare(source, maxElementCount);
}

SceneObject& GUIElementList::Spawn() {
    OnCreate(); // its object may be inactive until now
    SceneObject& element = m_element_pool->Spawn(*elementTemplate, Owner());
    element.GetTransform().SetLocalScale({1, 1, 1});
    m_elements.push_back(&element);
    return element;
}

void GUIElementList::Resize(int size) {
    while (ElementCount() < size) Spawn();
    while (ElementCount() > std::max(size, 0)) RemoveElementAt(ElementCount() - 1);
}

void GUIElementList::RemoveElementAt(int i) {
    const auto element = m_elements.at(size_t(i));
    m_elements.erase(m_elements.begin() + i);
    if (element) m_element_pool->Return(*element);
}

void GUIElementList::MoveElement(int currentIndex, int insertIndex) {
    const auto element = m_elements.at(size_t(currentIndex));
    m_elements.erase(m_elements.begin() + currentIndex);
    m_elements.insert(m_elements.begin() + insertIndex, element);
}

// ---- searched by the player

template <class T> static Ref<T> Part(SceneObject& panel, const char* name) {
    SceneObject* child = panel.FindInTree(name);
    return child ? child->Get<T>() : nullptr;
}

void GUIElementListFilter::OnCreate() {
    HOOK(this);
    m_Element_Template = Part<GUIElement_Field>(Owner(), "Element_Template");
    m_Dropdown_SearchFieldType = Part<engine::Dropdown>(Owner(), "Dropdown_SearchType");
    m_InputField_SearchField = Part<engine::InputField>(Owner(), "InputField_SearchName");
    m_Button_AddElement = Part<engine::Button>(Owner(), "Button_AddElement");
    m_Element_Template->Owner().SetActive(false);
    m_Dropdown_SearchFieldType->SetOptions(m_Element_Template->GetFieldsOptions());
    m_Dropdown_SearchFieldType->onChanged.Add({this, [this](int) { UpdateFilterElements(); }});
    m_InputField_SearchField->onChanged.Add({this, [this](const std::string&) { UpdateFilterElements(); }});
}

Ref<Transform> GUIElementListFilter::ContentRoot() const {
    HOOK_RETURN(this);
    return m_Element_Template->GetTransform().Parent();
}

SceneObject& GUIElementListFilter::Spawn() {
    auto element = Unitilities::Pools::Spawn(&m_Element_Template->Owner(), {.customParent = &ContentRoot()->Owner()});
    element->SetActive(true);
    return *element;
}

std::vector<std::string> GUIElement_Field::GetFieldsOptions() {
    HOOK_RETURN(this);
    return {};
}

bool GUIElement_Field::Filter(const std::string& field, const std::string& searchField) {
    HOOK_RETURN(this, field, searchField);
    return false;
}

void GUIElementListFilter::DelElement(GUIElement_Field& element) {
    HOOK(this, element);
    Unitilities::Pools::Recycle(element.Owner());
    std::erase(m_elements, &element);
}

void GUIElementListFilter::ClearElements() {
    HOOK(this);
    m_Filter_Elements.clear();
    for (auto& element : std::exchange(m_elements, {}))
        if (element) Unitilities::Pools::Recycle(element->Owner());
}

std::vector<Ref<GUIElement_Field>>
GUIElementListFilter::FilterElements(const std::vector<Ref<GUIElement_Field>>& list) {
    HOOK_RETURN(this, list);
    const std::string& wanted = m_InputField_SearchField->text;
    if (wanted.empty()) return list;
    const std::string field = m_Dropdown_SearchFieldType->Chosen();
    auto found = list;
    std::erase_if(found, [&](auto& element) { return !element || !element->Filter(field, wanted); });
    return found;
}

void GUIElementListFilter::UpdateFilterElements() {
    HOOK(this);
    m_Filter_Elements = FilterElements(m_elements);
    for (auto& element : m_elements)
        if (element)
            TolvanExtensions::SetActiveCheck(&element->Owner(),
                                             std::ranges::find(m_Filter_Elements, element) != m_Filter_Elements.end());
}

void GUIElementListFilter::UpdateAllElements() {
    HOOK(this);
    UpdateFilterElements();
}
