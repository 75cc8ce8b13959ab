#pragma once

#include "engine/core/Math.h"

#include <cstdint>
#include <vector>

/// The one random generator of the game. The same seed gives the same answers on every platform. Main thread only.
namespace Engine::Random {

void Seed(std::uint32_t seed);
/// Seeds it from the clock; after `MakeRepeatable`, with the next of a row of seeds that follows from the one given.
void SeedFromClock();
void MakeRepeatable(std::uint32_t seed);
/// In [min, max); `min` when the two are equal, and in (max, min] when they are the wrong way round.
int Range(int min, int max);
/// In [min, max], both ends included.
float Range(float min, float max);
Vec2 InsideUnitCircle();

/// For what only decorates (a shake, a drifting number): chance of its own, so that the number of frames that are drawn
/// can't change a battle.
namespace Decoration {
int Range(int min, int max);
float Range(float min, float max);
Vec2 InsideUnitCircle();
} // namespace Decoration

/// For tests: the next draws answer these, in order (a point in the circle takes two); then chance goes on.
void Script(const std::vector<double>& answers);

} // namespace Engine::Random
