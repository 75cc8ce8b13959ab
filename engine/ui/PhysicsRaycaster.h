#pragma once

#include "engine/ui/PointerEvents.h"

namespace Engine {

/// On a camera's object: lets the colliders that the camera sees take pointer events, behind all UI.
class PhysicsRaycaster : public Component {
public:
    static void Describe(TypeBuilder<PhysicsRaycaster>& type);

    /// One bit for each layer that takes events; −1 for all.
    int EventMask() const { return m_EventMask; }
    void SetEventMask(int mask) { m_EventMask = mask; }

    /// Appends what each enabled ray caster finds under a screen point, the nearest first.
    static void CastAll(Vec2 screenPoint, std::vector<PointerHit>& hits);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    int m_EventMask = -1;
};

} // namespace Engine
