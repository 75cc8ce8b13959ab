/*
 * Turns the words of the command line into an `Options`, one word at a time, and throws on the
 * first that it can't use. A repeated option replaces its earlier value, except that clicks are
 * collected in their order.
 */
#include "app/Options.h"

#include "engine/core/Numbers.h"

#include <stdexcept>

namespace {

// The sign is looked for in the text and not in the number, so "-0" is refused like "-5", whatever
// the number's type.
template <class Number>
Number ToNumber(std::string_view name, std::string_view text) {
    const std::optional<Number> number = Engine::ParseNumber<Number>(text);
    if (!number || text.starts_with('-'))
        throw std::invalid_argument(std::string(name) + " takes a number from 0, not \"" + std::string(text) + '"');
    return *number;
}

} // namespace

Options Options::Parse(std::span<const char* const> words) {
    Options options;
    for (auto word = words.begin(); word != words.end(); ++word) {
        const std::string name = *word;
        // Moves the loop's own iterator, so the value isn't read as an option on the next turn.
        // The next word is taken whatever it looks like: "--shot --check" saves a picture named
        // "--check".
        const auto value = [&] {
            if (++word == words.end())
                throw std::invalid_argument(name + " needs a value");
            return *word;
        };
        if (name == "--help" || name == "-h")
            options.Help = true;
        else if (name == "--check")
            options.Check = true;
        else if (name == "--headless")
            options.Headless = true;
        else if (name == "--shot")
            options.Shot = value();
        else if (name == "--scene")
            options.Scene = value();
        else if (name == "--server")
            options.Server = value();
        else if (name == "--profile")
            options.Profile = value();
        else if (name == "--click")
            options.Clicks.emplace_back(value());
        else if (name == "--seconds")
            options.Seconds = ToNumber<float>(name, value());
        else if (name == "--seed")
            options.Seed = ToNumber<std::uint32_t>(name, value());
        else
            throw std::invalid_argument("there is no option " + name);
    }
    return options;
}
