#pragma once

#include <filesystem>
#include <string>
#include <vector>

/// Runs the present test once more, in a new process of `program`, and answers its wait status. The `settings`
/// ("NAME=value") join its environment, and tell it which part to play.
int RunThisTestAgain(std::vector<std::string> settings, const std::filesystem::path& program = "/proc/self/exe");
