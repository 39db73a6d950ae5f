// For a server that closes and opens again: a port below those that the system hands out, so that no other test is
// given it meanwhile.
#pragma once
#include <unistd.h>

inline int LastingPort() { return 10000 + getpid() % 20000; }
