// The client's command-line options.
#pragma once
#include <string>
#include <vector>

struct Options {
    std::string screen;        // opened instead of the game's first; empty for the game itself
    std::string shot;          // a PNG is written there instead of playing
    std::string content;       // the content folder; empty finds the installed one
    std::string bootstrap;     // another web API, "https://host:port"; with it the client starts no server
    std::string pack, version; // the content is packed into this folder instead of playing
    std::string data;          // holds all that the client and its server keep; empty for the user's own folders
    std::string edition;       // a file of content/editions/; empty for the content's own
    std::string language;      // of the texts, by name; empty for the player's choice
    std::vector<std::string> toolArguments; // what follows the name, if that is a tool
    int width = 1334, height = 750;
    bool fits = true;          // no size was given: the window opens as it was left, where the display has room
    bool offscreen = false;    // pictures can be taken without a window
    int frames = 0;            // how many to run; 0 until the end
    bool headless = false;     // neither window nor sound, on a clock that runs as fast as it can
    bool checkContent = false; // instead of playing

    bool ReadSize(const std::string& text); // "1334x750"

    // Returns an empty text, or in one line what is wrong.
    static std::string Read(const std::vector<std::string>& arguments, Options& options);
};
