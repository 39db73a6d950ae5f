#include "game/ui/game/WaitpanelNode.h" // so that the panel has its widgets before its screen is there
