// Whether each language has all the texts that the others have, and a font with their characters.
#include "game/Common.h"

#include "engine/base/Strings.h"
#include "engine/content/Assets.h"
#include "engine/io/Json.h"
#include "engine/text/Font.h"
#include "game/config/DataManager.h"
#include "game/config/LanguageType.h"
#include "game/config/Settings.h"
#include "game/config/rows/TextRows.h"
#include "game/devtools/ContentCheck.h"

#include <fmt/format.h>

using namespace engine;

// The texts of one language by their ids or names.
struct ContentCheck::Wording {
    std::string file;
    std::string font; // "" for voices
    OrderedMap<std::string, std::string> texts = {};
};

// The numbers of the places in a text that the game fills in: "{0}", "{1:00}".
static OrderedSet<char> PlacesIn(const std::string& text) {
    OrderedSet<char> places;
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1))
        if (const char next = text[at + 1]; next >= '0' && next <= '9') places.insert(next);
    return places;
}

// The characters that a font would show as a box: `"〜" (U+301C)`.
static std::string NotIn(Font& font, const std::string& text) {
    OrderedSet<std::string> missing;
    for (size_t at = 0; at < text.size();) {
        const size_t from = at;
        const char32_t letter = NextCharacter(text, at);
        if (auto& found = font.Find(letter); found.file && found.number == 0)
            missing.insert(fmt::format("\"{}\" (U+{:04X})", text.substr(from, at - from), uint32_t(letter)));
    }
    return Join(std::vector<std::string>(missing.begin(), missing.end()), ", ");
}

void ContentCheck::Compare(const std::vector<Wording>& languages) {
    OrderedMap<std::string, OrderedSet<char>> all; // what any language has
    for (auto& language : languages)
        for (auto& [name, text] : language.texts) {
            auto& places = all[name];
            for (char place : PlacesIn(text)) places.insert(place);
        }

    for (auto& [file, fontName, texts] : languages) {
        const auto font = fontName.empty() ? nullptr : Assets::Load<Font>(fontName);
        if (!font && !fontName.empty()) Tell(file, Format("there is no font \"{0}\"", fontName));
        for (auto& [name, places] : all) {
            const auto found = texts.find(name);
            if (found == texts.end()) {
                Tell(file, Format("has no row {0}", name));
                continue;
            }
            if (fontName.empty()) continue;
            const auto own = PlacesIn(found->second);
            for (char place : places)
                if (!own.contains(place))
                    Tell(file, Format("row {0}: another language has \"{1}\"", name, std::string{'{', place, '}'}));
            if (const std::string missing = font ? NotIn(*font, found->second) : ""; !missing.empty())
                Tell(file, Format("row {0}: no font of its language has {1}", name, missing));
        }
    }
}

void ContentCheck::CheckLanguages() {
    std::vector<Wording> words, voices;
    OrderedSet<std::string> known;
    const auto add = [this, &known](std::vector<Wording>& to, DataEnum kind, std::string_view language) {
        const auto type = LanguageNamed(language);
        if (!type) return Tell(Find(DataEnum::Sysconf)->file, Format("there is no language \"{0}\"", language));
        const std::string record = FileDataManager::RecordName(NameOfValue(kind), *type);
        TableRows read;
        const bool first = *type == LanguageType::cn; // has been read with the other tables
        if (!known.insert(record).second || (!first && !Read(record, TableForm::Of(kind), read))) return;
        Wording wording{"tables/" + record + ".json"};
        if (kind == DataEnum::Word) wording.font = "commonFont_SDF__" + std::string(NameOfValue(*type));
        for (auto& row : first ? Find(kind)->rows : read)
            wording.texts[std::to_string(row->id)] =
                kind == DataEnum::Word ? static_cast<const WordData&>(*row).cn : "";
        to.push_back(std::move(wording));
    };
    add(words, DataEnum::Word, "cn");
    add(voices, DataEnum::Sound, "cn");
    for (auto& row : Find(DataEnum::Sysconf)->rows) {
        const std::string& value = static_cast<const SysconfData&>(*row).value;
        if (row->id >= settings::FirstLanguage && row->id <= settings::LastLanguage) {
            add(words, DataEnum::Word, value);
            if (LanguageNamed(value)) add(voices, DataEnum::Sound, value); // heard until the player chooses others
            if (const std::string missing = MissingPiece("spr_language_" + value, "$Sprite"); !missing.empty())
                Tell(Find(DataEnum::Sysconf)->file, Format("row {0}, value: {1}", row->id, missing));
        }
        if (row->id >= settings::FirstVoice && row->id <= settings::LastVoice)
            add(voices, DataEnum::Sound, value.substr(value.find('|') + 1));
    }
    Compare(words);
    Compare(voices);
    CheckServiceTexts();
}

void ContentCheck::CheckServiceTexts() {
    const std::string file = "texts/ServiceTexts.json";
    std::vector<Wording> languages;
    std::string json;
    if (!Assets::BuiltIn().Read(file, json)) return Tell(file, "is missing");
    ParseJson(json, [&](const JsonValue& all) {
        EachMember(all, [&](std::string_view language, const JsonValue& texts) {
            Wording wording{Format("{0}, {1}", file, language)};
            EachMember(texts, [&](std::string_view name, const JsonValue& text) {
                ReadJson(text, wording.texts[std::string(name)]);
            });
            wording.font = wording.texts["font"];
            languages.push_back(std::move(wording));
        });
    });
    // The publishing platform's texts are looked up by their Korean wording, so Korean needs no row for them.
    for (Wording& own : languages)
        if (own.file.ends_with(", kr"))
            for (auto& [name, text] : languages.front().texts)
                if (std::ranges::any_of(name, [](char c) { return (c & 0x80) != 0; }))
                    own.texts.try_emplace(name, name);
    Compare(languages);
}
