#include "game/story/cutscene/OverlayText_Word.h"

#include "engine/cutscene/OverlayText.h"
#include "game/facade/Tol.h"

CLASS(OverlayText_Word, Base<engine::CutsceneClip>, KEEPS(OverlayText_Word, text), Member<&OverlayText_Word::wordID>,
      Member<&OverlayText_Word::anchor>, Member<&OverlayText_Word::interpolation>, Member<&OverlayText_Word::color>,
      Member<&OverlayText_Word::size>, Member<&OverlayText_Word::position>);

std::string OverlayText_Word::info() const {
    HOOK_RETURN(this);
    return Format("'{0}'", wordID);
}

bool OverlayText_Word::isValid() const {
    HOOK_RETURN(this);
    return wordID != 0;
}

bool OverlayText_Word::OnInitialise() {
    HOOK_RETURN(this);
    if (!isValid()) return false;
    text = Tol::inst().Word(wordID);
    engine::OverlayText::SetFont(Tol::inst().m_fontSDFName());
    return true;
}

void OverlayText_Word::OnUpdate(float time, float previous) {
    HOOK(this, time, previous);
    const float alpha = TolvanEngine::Easing::Eased(interpolation, 0, color.a, Weight(time));
    engine::OverlayText::Show(text, color.WithAlpha(alpha), size, anchor, position);
}
