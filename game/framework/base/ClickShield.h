// Clicks are ignored while one of these exists. As a local variable of a routine it ends with it, however that ends.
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
