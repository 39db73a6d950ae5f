// Ways between screens, and whether they are open.
#pragma once

class BaseExtensions {
public:
    static bool IsOpenChapter(int chapterId); // for this player, and in this edition
};
