// The players' community that the platform shows inside the game.
#pragma once
#include <string>

namespace engine {

class Community {
public:
    static Community& Inst();
    virtual ~Community() = default;
    virtual void Begin(int number, std::string clientId, std::string clientSecret) = 0;
};

} // namespace engine
