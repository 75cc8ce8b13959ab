#pragma once

#include "engine/core/Math.h"

#include <string_view>

namespace Engine {
class Transform;
}

/// An effect that comes from its pool when its template has loaded, and goes back by itself:
///
///     SpawnTimedEffect({.Name = row.HitRes, .Position = point, .Seconds = 1});
///
/// Whoever needs the instance calls `SpawnFromPool`, and `AutoDespawnView::Attach` on it.
struct TimedEffect {
    /// The template's view name. Nothing is spawned for an empty one.
    std::string_view Name;
    Engine::Transform* Parent = nullptr;
    /// Local to the parent.
    Engine::Vec3 Position{};
    Engine::Quat Rotation{1, 0, 0, 0};
    /// Game time.
    float Seconds = 1;
    /// Whether an instance that has an `AutoDespawnView` already keeps the duration set there.
    bool KeepsOwnDuration = false;
};

void SpawnTimedEffect(const TimedEffect& effect);
