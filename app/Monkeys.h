// `tolvan monkey`: lets monkeys play side by side, each in a process of its own, and reports what they have found and
// which screens they never reached.
#pragma once
#include <functional>
#include <string>
#include <vector>

class Monkey;
using Meddling = std::function<void(Monkey&)>; // called before each deed, in the monkey's process: tests plant faults

int RunMonkeys(const std::vector<std::string>& arguments, const Meddling& meddling = {}); // the program's exit code
