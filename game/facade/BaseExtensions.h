// Jumps between screens. In tables, "21010101" is a mission or chapter, "ShopNewPanel|1|10|30*80150066" a screen, how
// it opens (1 closes the present one, 2 all), its parameter, and what the player must have reached.
//
//   Tol::inst().m_extensions().TurnToOption(row.jump, {}, this);
#pragma once
#include "game/framework/base/BaseMono.h"

namespace TolvanEngine {
class GUIScreen;
}

class BaseExtensions : public BaseMono {
public:
    void TurnToOption(const std::string& text, Action<> onClickClose = {},
                      TolvanEngine::GUIScreen* guiScreen = nullptr);
    // Opens a mission or chapter by its id. 1 to 100 stand for the kinds of battle.
    void TurnTo(int turnToId, Action<> backClose = {});

    // First asks the server for the chapter's missions if they aren't known yet.
    void OpenSection(int chapterId, Action<> onClickClose = {});
    void OpenSection(Ptr<Tolvan::W5::Net::Request> answer);
    void OpenSectionPanel(int chapterId, Action<> onClickClose);
    void OpenChapter(int chapterId, int _OpenBattleType);
    void OpenChapterFinal(int chapterId, Action<> onClickClose);
    static bool IsOpenChapter(int chapterId); // for this player, and in this edition

    // What must be reached: "1*level", "2*hero*level" and "3*hero*stars", joined by "|". Anything else is left out; one
    // that can't be read counts as not met.
    struct Condition {
        int type, hero, value;
        bool met;
    };
    static std::vector<Condition> Conditions(std::string_view text);
    static bool IsChapterClear(int chapterId); // all of its missions

    void Init();
    void Start() override { Init(); }
    bool m_inited = false;
};
