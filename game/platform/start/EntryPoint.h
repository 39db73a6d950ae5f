// Switches between the menu scenes. Each function closes all screens first.
#pragma once

class EntryPoint {
public:
    static void GotoEntryScene(); // starts all over again
    static void GotoGameStart();  // to the login
    static void GotoGameMain();
    static void GotoGameUpdate(); // only opens the update's screen
    static void DefineScenes();   // names all scenes; the first one is where the client starts
};
