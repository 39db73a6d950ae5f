// `tolvan monkey`: lets monkeys play side by side, each in a process of its own, and tells what they have found and
// which screens they never reached.
#pragma once
#include <string>
#include <vector>

int RunMonkeys(const std::vector<std::string>& arguments); // the program's exit code
