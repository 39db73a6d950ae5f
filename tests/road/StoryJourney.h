// A journey that meets the opening, the guide and the stories, as a real new player does.
#pragma once
#include "tests/road/CampaignJourney.h"

#include "engine/base/Strings.h"
#include "game/config/TextList.h"
#include "game/config/rows/StoryRows.h"
#include "game/story/guide/GuideCheck.h"

struct StoryJourney : CampaignJourney {
    static constexpr const char* Hole = "NoviceGuidePanel/click"; // in the guide's mask

    StoryJourney() { client.pastOpening = false; }

    static int Step() { return Session().GuideProgressId(); }
    static bool Blocked() {
        return dynamic_cast<WaitPanelMono&>(*GUIScreenManager::GetScreenFromName("waitPanel")).IsWaitActive();
    }
    bool GuideWaits() const { return player.Visible("NoviceGuidePanel/control") && !Blocked(); }

    // Does what the guide's current step shows.
    void Obey() {
        const auto step = Session().m_guideNoviceData;
        if (step->bootType == GuideCheck::ScreenStep) return Tap(step->uiName + "/" + step->clickName);
        if (step->bootType == GuideCheck::OverlayStep) return Tap(Hole);

        const auto cells = engine::Split(step->clickName, "|");
        const Vector2 from = Lenient::Point(cells[0]).XY(), to = Lenient::Point(cells[1]).XY();
        from == to ? TapCell(from) : player.DragAlong({OnScreen(from), OnScreen(to)});
    }
};
