// The screen table: which class belongs to the name of a screen, and which screens need fresh data from the game server
// before they open. Classes register themselves, see SCREEN in GUIScreen.h.
#pragma once
#include "game/ui/stack/GUIScreen.h"

#include <span>

namespace Tolvan::W5::Common {
enum class OperationCode : int16_t;
struct OpInfo;
} // namespace Tolvan::W5::Common

namespace TolvanEngine {

struct GUIScreenParam;

class GUIScreenLoaderW5 {
public:
    static std::span<const char* const> AssetNames();                     // of all screens of the game
    static ScreenType GetTypeFromAssetName(const std::string& assetName); // a plain GUIScreen for any other

    // True if the request is handled here: the server was asked, and its answer opens the screen.
    static bool IsSendRequest(Ptr<GUIScreenParam> param, Tolvan::W5::Common::OperationCode& code);
};

} // namespace TolvanEngine
