#pragma once

#include "engine/core/Math.h"

/// The heading that keeps the team clear of what a player can see coming in the next moment: hostile shots, marked
/// ground, a charge's line, enemies and traps. Of equally safe ones it takes the nearest to `wish`. Zero is standing.
Engine::Vec3 SafestHeading(Engine::Vec3 wish);
