// Clicks are ignored while one of these lives. In the scope of a routine it goes down with it, however that ends.
#pragma once

class ClickShield {
public:
    ClickShield() { ++count; }
    ~ClickShield() { --count; }
    ClickShield(const ClickShield&) = delete;
    static bool Up() { return count > 0; }

private:
    static inline int count = 0;
};
