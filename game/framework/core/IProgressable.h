// Something in progress that can report how far it is.
#pragma once

class IProgressable {
public:
    virtual float value() const = 0; // 0 to 1

protected:
    ~IProgressable() = default;
};
