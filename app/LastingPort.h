// A port for a server that closes and opens again, the same number for UDP and TCP. While the object lives, the system
// hands the port to no other program, and no other process takes it as its lasting port.
#pragma once

class LastingPort {
public:
    LastingPort();
    explicit LastingPort(int first); // this one or the next that is free
    ~LastingPort();
    LastingPort(const LastingPort&) = delete;

    int Number() const { return number_; } // 0, which stands for any port, if none is free

private:
    int number_ = 0, claim_ = -1;
};
