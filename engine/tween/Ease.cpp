/*
 * Turns the share of a tween's time that has passed into the share of its way, by one formula for
 * each curve.
 */
#include "engine/tween/Ease.h"

#include <cmath>
#include <numbers>

namespace Engine {

namespace {

/// Four parabolas: the fall and three ever lower hops.
float Bounce(float t) {
    // 7.5625 is 2.75 squared, so neighbouring parabolas meet at 1: at t = 1 / 2.75 the first gives
    // 1, the second 0.25 + 0.75.
    const auto hop = [t](float middle, float lowest) {
        const float x = t - middle / 2.75f;
        return 7.5625f * x * x + lowest;
    };
    if (t < 1 / 2.75f)
        return hop(0, 0);
    if (t < 2 / 2.75f)
        return hop(1.5f, 0.75f);
    return t < 2.5f / 2.75f ? hop(2.25f, 0.9375f) : hop(2.625f, 0.984375f);
}

} // namespace

float Eased(Ease ease, float t) {
    if (t >= 1)
        return 1;
    const float left = 1 - t;
    switch (ease) {
    case Ease::Linear: break;
    case Ease::OutQuad: return 1 - left * left;
    case Ease::OutSine: return std::sin(t * std::numbers::pi_v<float> / 2);
    case Ease::OutCubic: return 1 - left * left * left;
    case Ease::OutCirc: return std::sqrt(1 - left * left);
    case Ease::OutBounce: return Bounce(t);
    }
    return t;
}

} // namespace Engine
