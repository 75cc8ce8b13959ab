#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

/// The program's command line; usage.txt tells what each option does.
struct Options {
    /// Throws `std::invalid_argument` with a text for the user.
    static Options Parse(std::span<const char* const> words);

    bool HasWindow() const { return !Headless && Shot.empty(); }

    bool Help = false;
    bool Check = false;
    bool Headless = false;
    std::string Shot;
    std::string Scene = "start";
    std::string Server;
    std::string Profile;
    std::vector<std::string> Clicks;
    std::optional<float> Seconds;
    std::optional<std::uint32_t> Seed;
};
