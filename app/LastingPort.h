// A port for a server that closes and opens again, the same number for UDP and TCP. The system hands it to nobody else
// meanwhile, and no other process takes it as its lasting port while the object lives.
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
