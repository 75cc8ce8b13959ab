/*
 * Records where the object has been and turns that into the knots of a band. `Animate` ages the
 * marks, lets `DropExpired` shorten the old end, then adds the present position once it is far
 * enough from the newest mark. `GetKnots` reads the marks backwards, so that the band starts at
 * the object.
 */
#include "engine/effects/TrailRenderer.h"

#include "engine/core/Describe.h"
#include "engine/scene/Transform.h"

#include <algorithm>

namespace Engine {

void TrailRenderer::Describe(TypeBuilder<TrailRenderer>& type) {
    type.Base<Ribbon>()
        .Field("Time", &TrailRenderer::m_Time)
        .Field("MinDistance", &TrailRenderer::m_MinDistance)
        .Property("PointCount", &TrailRenderer::PointCount)
        .Method("Clear", &TrailRenderer::Clear);
}

void TrailRenderer::OnEnable() {
    Ribbon::OnEnable();
    SetAnimated(true);
}

void TrailRenderer::OnDisable() {
    Ribbon::OnDisable();
    SetAnimated(false);
    Clear();
}

void TrailRenderer::Animate(float deltaTime) {
    for (Mark& mark : m_Marks)
        mark.Age += deltaTime;
    DropExpired();
    const Vec3 position = GetTransform().Position();
    if (m_Marks.empty() || glm::distance(m_Marks.back().Position, position) > m_MinDistance)
        m_Marks.push_back({position});
}

void TrailRenderer::DropExpired() {
    // Ages fall from front to back, so the first mark that is young enough ends the expired run.
    // With a time of 0.5 and ages 0.6 and 0.4, the older one moves halfway to the younger.
    auto oldest = std::ranges::find_if(m_Marks, [&](const Mark& mark) { return mark.Age < m_Time; });
    if (oldest != m_Marks.begin() && oldest != m_Marks.end()) {
        // The end slides towards the next point instead of jumping there.
        const Mark next = *oldest--;
        *oldest = {glm::mix(oldest->Position, next.Position, (oldest->Age - m_Time) / (oldest->Age - next.Age)),
                   m_Time};
    }
    m_Marks.erase(m_Marks.begin(), oldest);
}

void TrailRenderer::GetKnots(std::vector<Knot>& knots) const {
    // The shares below divide by the time.
    if (m_Time <= 0)
        return;
    knots.push_back({GetTransform().Position(), 0});
    for (auto mark = m_Marks.rbegin(); mark != m_Marks.rend(); ++mark)
        knots.push_back({mark->Position, mark->Age / m_Time});
}

} // namespace Engine
