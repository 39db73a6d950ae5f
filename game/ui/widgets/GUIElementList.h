// A variable number of similar items in a container, which are reused instead of destroyed:
//
//   auto& offers = *n.grid_offers.SceneObject()->Get<GUIElementList>();
//   offers.Resize(int(rows.size()));
//   for (int i = 0; i < offers.ElementCount(); ++i) offers.GetOrAddElementAt<OfferItem>(i).Show(rows[i]);
//
// GUIElementListFilter shows only those items that match what the player types.
#pragma once
#include "game/Common.h"

#include <algorithm>

namespace engine {
class Button;
class Dropdown;
class InputField;
class SpawnPool;
} // namespace engine

class GUIElementList : public Component {
public:
    Ref<SceneObject> elementTemplate;
    int maxElementCount = 4; // made in advance
    Ref<engine::SpawnPool> m_element_pool;
    std::vector<Ref<SceneObject>> m_elements; // those shown, in order

    int ElementCount() const { return int(m_elements.size()); }
    void Resize(int size);
    void ClearElements() { Resize(0); }

    // ---- items, and their component T; null outside the list
    Ref<SceneObject> GetElementAt(int i) const {
        return i >= 0 && i < ElementCount() ? m_elements[size_t(i)] : nullptr;
    }
    template <class T> Ref<T> GetElementAt(int i) const { return Of<T>(GetElementAt(i)); }
    template <class T> T& AddElement() {
        SceneObject& element = Spawn();
        element.GetTransform().SetLocalRotation({});
        return element.GetOrAdd<T>();
    }
    template <class T> T& GetOrAddElementAt(int i) { // beyond the end it adds one
        auto element = GetElementAt(i);
        return element ? element->GetOrAdd<T>() : AddElement<T>();
    }

    // ---- finding: match(T&)
    template <class T, class F> int FindElementIndex(F match) const { // -1 if there is none
        auto found = std::ranges::find_if(m_elements, Matching<T>(match));
        return found == m_elements.end() ? -1 : int(found - m_elements.begin());
    }
    template <class T, class F> Ref<T> FindElement(F match) const {
        return GetElementAt<T>(FindElementIndex<T>(match));
    }
    template <class T, class F> Ref<T> FindLastElement(F match) const {
        auto found = std::find_if(m_elements.rbegin(), m_elements.rend(), Matching<T>(match));
        return found == m_elements.rend() ? nullptr : Of<T>(*found);
    }
    template <class T, class F> void ForEachElement(F action) const {
        for (auto& element : std::vector(m_elements))
            if (auto one = Of<T>(element)) action(*one);
    }

    // ---- removing and ordering
    template <class T, class F> void RemoveElement(F match) {
        const int i = FindElementIndex<T>(match);
        if (i < 0)
            engine::LogError("Could not find element to remove");
        else
            RemoveElementAt(i);
    }
    template <class T, class F> int RemoveAllElements(F match) { // returns how many it has removed
        int removed = 0;
        for (int i = 0; i < ElementCount();)
            if (Matching<T>(match)(m_elements[size_t(i)])) {
                RemoveElementAt(i);
                ++removed;
            } else
                ++i;
        return removed;
    }
    void RemoveElementAt(int i);
    void MoveElement(int currentIndex, int insertIndex);
    void Swap(int i, int j) { std::swap(m_elements.at(size_t(i)), m_elements.at(size_t(j))); }
    template <class T, class F> void SortElements(F comparison) { // below 0: the first one comes first
        std::ranges::stable_sort(m_elements, [&](auto& a, auto& b) { return comparison(*Of<T>(a), *Of<T>(b)) < 0; });
    }
    void ReverseElements() { std::ranges::reverse(m_elements); }

    void OnCreate() override;

private:
    template <class T> static Ref<T> Of(const Ref<SceneObject>& element) {
        return element ? element->template Get<T>() : nullptr;
    }
    template <class T, class F> static auto Matching(F& match) {
        return [&match](const Ref<SceneObject>& element) {
            auto one = Of<T>(element);
            return one && match(*one);
        };
    }
    SceneObject& Spawn();
};

class GUIElement_Field : public Component { // the base of items that can be searched
public:
    virtual std::vector<std::string> GetFieldsOptions();
    virtual bool Filter(const std::string& field, const std::string& searchField);
};

class GUIElementListFilter : public Component {
public:
    Ref<GUIElement_Field> m_Element_Template; // its children, found in OnCreate
    Ref<engine::Dropdown> m_Dropdown_SearchFieldType;
    Ref<engine::InputField> m_InputField_SearchField;
    Ref<engine::Button> m_Button_AddElement;
    std::vector<Ref<GUIElement_Field>> m_elements, m_Filter_Elements; // all; those that matched

    Ref<Transform> ContentRoot() const;
    template <std::derived_from<GUIElement_Field> T> T& AddElement() { // shown until the next search
        T& element = Spawn().GetOrAdd<T>();
        m_elements.push_back(&element);
        return element;
    }
    void DelElement(GUIElement_Field& element);
    void ClearElements();
    std::vector<Ref<GUIElement_Field>> FilterElements(const std::vector<Ref<GUIElement_Field>>& list);
    void UpdateFilterElements();
    void UpdateAllElements();

    void OnCreate() override;

private:
    SceneObject& Spawn();
};
