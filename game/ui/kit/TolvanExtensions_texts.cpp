// Texts in the font of the player's language, and short texts put together.
#include "engine/base/DateTime.h"
#include "engine/base/FormatValues.h"
#include "engine/base/Strings.h"
#include "engine/text/Font.h"
#include "engine/text/TextMesh.h"
#include "engine/tween/Tween.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/ResManager.h"
#include "game/config/LanguageType.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ColorExtensions.h"
#include "game/framework/utils/StringUtils.h"
#include "game/net/wire/SocialRecords.h"
#include "game/ui/widgets/TextEffects.h"

using engine::TextMesh;

bool TolvanExtensions::NeedsFont(const engine::Font* present) {
    if (!present) return true;
    const std::string& name = present->name;
    return name.find("__") != name.npos &&
           name.find("__" + std::string(engine::NameOfValue(Tol::inst().language))) == name.npos;
}

void TolvanExtensions::LoadFont(const Ptr<LoadEvent>& event) {
    Tol::inst().CreateManagers(); // some screens open before the start is finished
    Tol::inst().resManager->LoadRes(Tol::inst().m_fontSDFName(), event, LoadingPriority::MIDDLE);
}

void TolvanExtensions::SetTextExt(TextMesh& text, const std::string& content) {
    HOOK(text, content);
    if (!NeedsFont(text.font.get())) return SetOutText(text, content);
    auto event = engine::New<LoadEvent>();
    event->m_content = content;
    event->ParamSet(&SetTextMeshComplete, &text);
    LoadFont(event);
}

void TolvanExtensions::SetTextExt(TextMesh& text, int wordId, const Value::List& arguments) {
    HOOK(text, wordId, arguments);
    if (!NeedsFont(text.font.get())) return SetOutText(text, Tol::inst().Word(wordId, arguments));
    auto event = engine::New<LoadEvent>(arguments);
    event->m_wordId = wordId;
    event->ParamSet(&SetTextMeshComplete, &text);
    LoadFont(event);
}

void TolvanExtensions::SetTextMeshComplete(Ptr<LoadEvent> event) {
    HOOK(event);
    auto text = event->GetInst<TextMesh>();
    if (!text) return;
    try {
        if (auto* font = dynamic_cast<engine::Font*>(event->m_AssetHolder->asset.get())) text->SetFont(font);
        SetOutText(*text, event->m_wordId >= 1 ? Tol::inst().Word(event->m_wordId, event->m_param) : event->m_content);
    } catch (const std::exception& error) {
        engine::LogError("{0} ex :{1}", event->m_AssetHolder->AssetName, error.what());
    }
}

void TolvanExtensions::SetOutText(TextMesh& text, const std::string& content) {
    HOOK(text, content);
    auto* look = text.Owner().Get<TextMeshExtensions>();
    const auto parts = engine::Split(content, "<out>");
    if (parts.size() > 1) {
        try {
            const auto color = TolvanEngine::Extensions::HexToColor(parts[parts.size() == 2 ? 0 : 1]);
            if (!look) look = &text.Owner().Add<TextMeshExtensions>();
            look->m_outline = true;
            look->m_out_Width = look->FaceDilate = 0.2f;
            look->m_out_Color = color;
        } catch (const std::exception& error) { // such a text may be a player's name, or a letter
            engine::LogError("{0}: the outline of a text has no colour: {1}", text.Name(), error.what());
            if (look) look->m_outline = false;
        }
    }
    if (look) look->RefreshShow();
    text.SetText(parts.size() < 2 ? content : parts.size() == 2 ? parts[1] : parts[0] + parts[2]);
}

engine::Tween TolvanExtensions::DoTextTypeWriter(TextMesh& text, const std::string& endValue,
                                                 std::optional<float> duration) {
    HOOK_RETURN(text, endValue, duration);
    SetTextExt(text, endValue); // sets the text later if its font must be loaded first
    if (!duration) {
        int letters = 0;
        TolvanEngine::Utils::StringUtils::GetRegexMatchedTags(endValue, letters);
        duration = 0.03f * float(letters);
    }
    return engine::Tween::Typewriter(text, endValue, *duration);
}

// ---- short texts

std::string TolvanExtensions::Append(const std::string& format, const Value::List& texts) {
    HOOK_RETURN(format, texts);
    return engine::FormatValues(format, texts);
}
std::string TolvanExtensions::Append_str(const std::string& format, const Value::List& texts) {
    HOOK_RETURN(format, texts);
    return engine::FormatValues(format, texts);
}

std::string TolvanExtensions::SkillNameColor(const std::string& text) {
    HOOK_RETURN(text);
    return Format("<color=#00FFE4>{0}</color>", text);
}
std::string TolvanExtensions::SkillNameColor_str(const std::string& text) {
    HOOK_RETURN(text);
    return Format("<color=#00FFE4>{0}</color>", text);
}

std::string TolvanExtensions::Gray(const std::string& text) {
    HOOK_RETURN(text);
    return Format("<color=#ababab>{0}</color>", text);
}
std::string TolvanExtensions::Gray_str(const std::string& text) {
    HOOK_RETURN(text);
    return Format("<color=#ababab>{0}</color>", text);
}

std::string TolvanExtensions::FinalName(const Tolvan::W5::Common::ProtoRival& rival) {
    HOOK_RETURN(rival);
    return Tol::inst().HasWord(rival.NameId) ? Tol::inst().Word(rival.NameId) : rival.Name.value_or("");
}
std::string TolvanExtensions::FinalName(const Tolvan::W5::Common::ProtoRank& rank) {
    HOOK_RETURN(rank);
    return Tol::inst().HasWord(rank.NameId) ? Tol::inst().Word(rank.NameId) : rank.Name.value_or("");
}

int TolvanExtensions::WeekOfYear(const engine::DateTime& date) {
    HOOK_RETURN(date);
    for (int year = date.Year();; --year) { // days before the year's first Monday belong to the year before
        const auto newYear = engine::DateTime::Of(year, 1, 1);
        const int toMonday = (8 - newYear.DayOfWeek()) % 7;
        const auto days = (date.ticks - newYear.ticks) / engine::DateTime::TicksPerDay - toMonday;
        if (days >= 0 || year <= 1) return int(days / 7) + 1;
    }
}
