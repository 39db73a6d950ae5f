// The jumps between the scenes of menus. Each closes all screens first.
#pragma once

class EntryPoint {
public:
    static void GotoEntryScene(); // the whole start again
    static void GotoGameStart();  // to the login
    static void GotoGameMain();
    static void GotoGameUpdate(); // only opens the update's screen
    static void DefineScenes();   // names all scenes; the first one is where the client starts
};
