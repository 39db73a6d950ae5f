// The players' community that the platform shows inside the game.
#pragma once
#include <string>

namespace engine {

class Community {
public:
    static Community& Inst();
    virtual ~Community() = default;
    virtual void Begin(int number, std::string clientId, std::string clientSecret) = 0;
    // Where its floating button stands: at which edge, and how many hundredths of the screen's height down.
    virtual void setWidgetStartPosition(bool isLeft, int heightPercentage) = 0;
    virtual void executeHome() = 0; // shows its first page
};

} // namespace engine
