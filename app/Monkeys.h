// `tolvan monkey`: lets monkeys play side by side, each in a process of its own, and reports what they have found and
// which screens they never reached.
#pragma once
#include <functional>
#include <string>
#include <vector>

class Monkey;
using Meddling = std::function<void(Monkey&)>; // before each deed, in the monkey's process: a test plants its fault

int RunMonkeys(const std::vector<std::string>& arguments, const Meddling& meddling = {}); // the program's exit code
