// A conversation: lines of the Dialog table, each with up to four figures, a text that appears letter by letter, and
// perhaps voices. The player taps through it, lets it run by itself, or skips it. Tol::Dialog opens it.
#pragma once
#include "engine/tween/Tween.h"
#include "game/ui/kit/Screen.h"

#include <array>

struct DialogData;

namespace engine {
class FigureRenderer;
}

WIDGET_MAP(DialogpanelNode, "DialogPanel", under, up, mask1, mask2, btn_skip, btn_autoPlay, btn_autoStop, role1, role2,
           role3, role4, type1, type2, type3, lbl_name1, lbl_content1, lbl_content2, lbl_name3, lbl_content3, bg_next1,
           bg_next2, bg_next3);

class DialogMono : public Screen<DialogMono, DialogpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "DialogPanel", .layer = GUILayerType::Popup};

    void Start() override;
    void OnOpening() override;

    // ---- a line
    void PlayDialog();
    void PlayContent(); // for scripts to replace
    void RoleAni(engine::FigureRenderer& figure, const std::string& loopAni, const std::string& actAni, int index);
    // `param` holds the slot, and the model that was asked for.
    void AddSpineEnd(Ref<SceneObject> inst, const Value::List& param);
    std::string GetTalkName(int index) const; // the player's name if `index` isn't 1 to 4

    // ---- going on
    void CanNext();
    void PlayDialogAudioEndBack(const Value::List& param);
    Routine WaitAutoNext();
    void OnClickNext();
    void OnClickSkip();
    void OnClickAutoPlay();
    void OnClickAutoStop();
    void Close();

    int m_dialogId = 0;
    Ptr<DialogData> m_dialog;
    std::array<Ref<engine::FigureRenderer>, 4> m_spine_role; // of the slots 1 to 4
    bool m_playEnd = false, m_playAudioEnd = false;          // the text is all there; the voices are over
    bool m_isAuto = false;
    RoutineHandle m_autoNext;
    Ref<engine::Image> mask;

private:
    void PlayVoices();
    void ShowFigure(int slot);
    void ShowText();

    engine::Tween typing_;
    bool closed_ = false;
};
