// The records of what is on the board, and of a message to a cell.
#pragma once
#include <string>

struct NetInfo {
    static constexpr int Cell = 1, Prop = 2, Role = 3;

    std::string NetCode;
    int Type = 0;
    int Group = 0; // the side that set a cell's present terrain
    float X = 0, Y = 0;
    int Id = 0, CurrentId = 0;          // a cell's own terrain, and the present one
    float StartRound = 0, Duration = 0; // of the present terrain; a duration of 0 means for ever
};

// For "UpdateTerrain": Int_1 is the terrain, Float_1 its duration, Int_2 its side, Float_2 its start.
struct NetParam {
    int Int_1 = 0, Int_2 = 0, Int_3 = 0;
    float Float_1 = 0, Float_2 = 0, Float_3 = 0;
    std::string str_1, str_2, str_3; // for scripts
};
