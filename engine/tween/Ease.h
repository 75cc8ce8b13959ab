#pragma once

namespace Engine {

/// How a tween's progress is spread over its time.
enum class Ease { Linear, OutQuad, OutSine, OutCubic, OutCirc, OutBounce };

/// The progress at the share `t` of the time; 0 at 0 and 1 at 1.
float Eased(Ease ease, float t);

} // namespace Engine
