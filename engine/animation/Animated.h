#pragma once

#include <cstddef>

namespace Engine {

/// Something that moves by itself in `Phase::Animation`: after the game's frame steps, before its late ones.
class Animated {
public:
    Animated() = default;
    Animated(const Animated&) = delete;

protected:
    ~Animated() { SetAnimated(false); }

    void SetAnimated(bool animated);
    /// `deltaTime` is scaled: 0 while the game is paused.
    virtual void Animate(float deltaTime) = 0;

private:
    struct List;

    static constexpr std::size_t Unlisted = ~std::size_t{0};
    std::size_t m_AnimatedIndex = Unlisted;
};

} // namespace Engine
