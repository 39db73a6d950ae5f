// What the client is told when it starts.
#pragma once
#include <string>
#include <vector>

struct Options {
    std::string screen;        // opened instead of the game's first; empty for the game itself
    std::string shot;          // a PNG is written there instead of playing
    std::string content;       // the content folder; empty finds the installed one
    std::string server;        // the game server, "host:port"; empty starts one inside the client
    int frames = 0;            // how many to run; 0 until the end
    bool headless = false;     // neither window nor sound, on a clock that runs as fast as it can
    bool checkContent = false; // instead of playing
    bool help = false;

    static const char* Usage;
    // An empty text, or in one line what is wrong.
    static std::string Read(const std::vector<std::string>& arguments, Options& options);
};
