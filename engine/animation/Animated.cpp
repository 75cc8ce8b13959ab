/*
 * Keeps one shared list of the objects that move and calls each in the animation phase. Every
 * object knows its own place in the list, so joining and leaving need no search.
 */
#include "engine/animation/Animated.h"

#include "engine/core/Immortal.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"

#include <vector>

namespace Engine {

struct Animated::List : std::vector<Animated*> {
    List() {
        // Backwards, because one that stops hands its place to the last.
        Loop::Add(Phase::Animation, [this] {
            // One call may take several objects off the list, so the index is checked against the
            // size again.
            for (std::size_t i = size(); i-- > 0;)
                if (i < size())
                    (*this)[i]->Animate(Time::DeltaTime());
        });
    }
};

void Animated::SetAnimated(bool animated) {
    if (animated == (m_AnimatedIndex != Unlisted))
        return;
    List& all = Immortal<List>();
    if (animated) {
        m_AnimatedIndex = all.size();
        all.push_back(this);
        return;
    }
    // The last one fills the gap and learns its new place: A, B, C without A is C, B. When the
    // last itself leaves, these two lines change nothing.
    all.back()->m_AnimatedIndex = m_AnimatedIndex;
    all[m_AnimatedIndex] = all.back();
    all.pop_back();
    m_AnimatedIndex = Unlisted;
}

} // namespace Engine
