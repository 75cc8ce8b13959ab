/*
 * Draws chance from Mersenne Twisters and turns their raw 32 bits into numbers and points with
 * arithmetic of its own. A game draw first asks for a scripted answer and advances the generator
 * only when none is left; decorative draws pass by both and use a second generator. All of them
 * share one `State`.
 */
#include "engine/core/Random.h"

#include "engine/core/Assert.h"
#include "engine/core/Immortal.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"

#include <cmath>
#include <random>

namespace Engine::Random {

namespace {

// The standard fixes the generator's sequence but not that of its distributions, so those are written out here.
struct State {
    std::mt19937 Generator;
    // `Seed` leaves this one alone, so it starts from the library's default seed.
    std::mt19937 Decoration;
    /// Stands in for the clock in a repeatable run.
    std::optional<std::mt19937> Seeds;
    /// The next answer last.
    std::vector<double> Scripted;
};

// The answer goes out as it was given, not fitted to the range that the caller asked for.
std::optional<double> TakeScripted() {
    std::vector<double>& scripted = Immortal<State>().Scripted;
    if (scripted.empty())
        return std::nullopt;
    const double answer = scripted.back();
    scripted.pop_back();
    return answer;
}

std::uint32_t NextBits() {
    TARN_ASSERT(System::IsMainThread());
    return static_cast<std::uint32_t>(Immortal<State>().Generator());
}

std::uint32_t NextDecorationBits() {
    return static_cast<std::uint32_t>(Immortal<State>().Decoration());
}

// Scales the bits by the span and keeps the upper half: from 0 to 6, bits of 0x80000000 give 3.
// From 5 to 2 it counts down and gives 5, 4 or 3. The span needs 64 bits, as INT_MIN to INT_MAX
// overflows an `int`.
int Between(int min, int max, std::uint32_t bits) {
    const std::int64_t span = std::int64_t{max} - min;
    const auto offset = static_cast<std::int64_t>(bits * static_cast<std::uint64_t>(std::abs(span)) >> 32);
    return static_cast<int>(span < 0 ? min - offset : min + offset);
}

float Between(float min, float max, std::uint32_t bits) {
    // A `float` holds 24 bits exactly, so the quotient can reach both 0 and 1.
    return std::lerp(min, max, static_cast<float>(bits >> 8) / 0xFFFFFF);
}

// Draws from the square around the circle until a point falls inside, which spreads the points
// evenly. A scripted pair outside is dropped as well.
Vec2 InCircle(float (*range)(float, float)) {
    while (true) {
        const Vec2 point{range(-1, 1), range(-1, 1)};
        if (glm::dot(point, point) <= 1)
            return point;
    }
}

} // namespace

void Seed(std::uint32_t seed) {
    Immortal<State>().Generator.seed(seed);
}

void SeedFromClock() {
    std::optional<std::mt19937>& seeds = Immortal<State>().Seeds;
    Seed(static_cast<std::uint32_t>(seeds ? (*seeds)() : Time::LocalNow().count()));
}

void MakeRepeatable(std::uint32_t seed) {
    Seed(seed);
    Immortal<State>().Seeds.emplace(~seed);
}

int Range(int min, int max) {
    if (const std::optional<double> answer = TakeScripted())
        return static_cast<int>(*answer);
    return Between(min, max, NextBits());
}

float Range(float min, float max) {
    if (const std::optional<double> answer = TakeScripted())
        return static_cast<float>(*answer);
    return Between(min, max, NextBits());
}

Vec2 InsideUnitCircle() {
    return InCircle(Range);
}

int Decoration::Range(int min, int max) {
    return Between(min, max, NextDecorationBits());
}

float Decoration::Range(float min, float max) {
    return Between(min, max, NextDecorationBits());
}

Vec2 Decoration::InsideUnitCircle() {
    return InCircle(Decoration::Range);
}

void Script(const std::vector<double>& answers) {
    // Stored backwards, so that `pop_back` hands out the first answer first. Answers left from an
    // earlier script are lost.
    Immortal<State>().Scripted.assign(answers.rbegin(), answers.rend());
}

} // namespace Engine::Random
