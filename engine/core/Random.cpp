#include "engine/core/Random.h"

#include "engine/core/Immortal.h"

#include <cmath>
#include <random>

namespace Engine::Random {

namespace {

// The standard fixes the generator's sequence but not that of its distributions, so those are written out here.
struct State {
    std::mt19937 Generator;
    /// The next answer last.
    std::vector<double> Scripted;
};

std::optional<double> TakeScripted() {
    std::vector<double>& scripted = Immortal<State>().Scripted;
    if (scripted.empty())
        return std::nullopt;
    const double answer = scripted.back();
    scripted.pop_back();
    return answer;
}

std::uint32_t NextBits() {
    return static_cast<std::uint32_t>(Immortal<State>().Generator());
}

} // namespace

void Seed(std::uint32_t seed) {
    Immortal<State>().Generator.seed(seed);
}

int Range(int min, int max) {
    if (const std::optional<double> answer = TakeScripted())
        return static_cast<int>(*answer);
    const std::int64_t span = std::int64_t{max} - min;
    const auto offset = static_cast<std::int64_t>(NextBits() * static_cast<std::uint64_t>(std::abs(span)) >> 32);
    return static_cast<int>(span < 0 ? min - offset : min + offset);
}

float Range(float min, float max) {
    if (const std::optional<double> answer = TakeScripted())
        return static_cast<float>(*answer);
    return std::lerp(min, max, static_cast<float>(NextBits() >> 8) / 0xFFFFFF);
}

Vec2 InsideUnitCircle() {
    while (true) {
        const Vec2 point{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
        if (glm::dot(point, point) <= 1)
            return point;
    }
}

void Script(const std::vector<double>& answers) {
    Immortal<State>().Scripted.assign(answers.rbegin(), answers.rend());
}

} // namespace Engine::Random
