#include "game/screens/settings/LanguageChoice.h"

#include "engine/ui/widgets/Toggle.h"
#include "game/config/rows/TextRows.h"
#include "game/ui/kit/UIEventListener.h"

std::vector<LanguageChoice> LanguageChoice::Offered(int first, int last, size_t place) {
    std::vector<LanguageChoice> choices;
    for (auto& [id, row] : *Tol::inst().GetExcelDic<SysconfData>()) {
        if (id < first || id > last || !Tol::VersionOpen(row->versionOpen)) continue;
        const auto parts = engine::Split(row->value, "|");
        if (auto language = place < parts.size() ? LanguageNamed(parts[place]) : std::nullopt)
            choices.push_back({*language, parts});
        else
            engine::LogError("Sysconf, row {0}: \"{1}\" names no language", id, row->value);
    }
    return choices;
}

void LanguageChoice::MakeToggle(SceneObject& item, engine::ToggleGroup& group, bool on, Action<bool> changed) {
    item.SetActive(true);
    auto& toggle = item.GetOrAdd<engine::Toggle>();
    toggle.SetGroup(&group);
    toggle.onChanged.Clear();
    toggle.SetOn(on);
    changed(on);
    toggle.onChanged.Add(std::move(changed));
    UIEventListener::Get(item).onClick = [](SceneObject&) {}; // the item reacts to a press like a button
}
