// What the popups for the languages of texts and of voices share: one toggle per language, and OK, which restarts the
// game in the new one. Each popup has its own hooked methods, so that a script can replace them for that popup alone.
#pragma once
#include "engine/ui/widgets/Toggle.h"
#include "game/facade/CommonWords.h"
#include "game/screens/settings/LanguageChoice.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/widgets/GUIElementList.h"

// Self defines InitToggles, CheckToggleState, OnClickOK and OnClickCanel.
template <class Self, class Node, class Item> class LanguagePopup : public Screen<Self, Node> {
public:
    OrderedMap<LanguageType, Ref<Item>> ToggleDic;
    LanguageType m_NewLang{}; // nothing is saved before OK

protected:
    void Build(int title, LanguageType present) {
        this->n.lbl_title.text(title);
        this->n.lbl_ok.text(words::Ok);
        this->n.lbl_cancel.text(words::Cancel);
        this->n.btn_ok.click([this] { Own().OnClickOK(); });
        this->n.btn_cancel.click([this] { Own().OnClickCanel(); });
        m_NewLang = present;
        Own().InitToggles();
    }

    // `label` labels an item with the first part of its row's value.
    void Offer(const std::vector<LanguageChoice>& choices, GUIElementList& list,
               void (*label)(Item&, const std::string&)) {
        auto& group = list.Owner().GetOrAdd<engine::ToggleGroup>();
        list.Resize(int(choices.size()));
        ToggleDic.clear();
        for (int i = 0; const LanguageChoice& choice : choices) {
            Item& item = BaseNode::Of<Item>(*list.GetElementAt(i++));
            label(item, choice.parts[0]);
            ToggleDic[choice.language] = &item;
            auto changed = [this, &item, language = choice.language](bool on) {
                Own().CheckToggleState(item);
                if (on) m_NewLang = language;
            };
            LanguageChoice::MakeToggle(item.Owner(), group, choice.language == m_NewLang, {this, changed});
        }
    }

    static void ShowToggle(Item& item) {
        const bool on = item.Owner().template GetOrAdd<engine::Toggle>().on;
        item.BG_OFF.show(!on);
        item.BG_ON.show(on);
    }

    void Confirm(LanguageType present, void (Tol::*save)(LanguageType)) {
        if (m_NewLang == present) return this->CloseThis();
        (Tol::inst().*save)(m_NewLang);
        Tol::GameRestart();
    }

private:
    Self& Own() { return static_cast<Self&>(*this); }
};
