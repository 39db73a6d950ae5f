// The players' community that the platform shows inside the game.
#pragma once
#include <string>

namespace engine {

class Community {
public:
    static Community& Inst();
    virtual ~Community() = default;
    virtual void Begin(int number, std::string clientId, std::string clientSecret) = 0;
    // The place of its floating button: at which edge, and how far down in percent of the screen's height.
    virtual void setWidgetStartPosition(bool isLeft, int heightPercentage) = 0;
    virtual void executeHome() = 0; // shows its home page
};

} // namespace engine
