/*
 * Finds the colliders under a screen point for each enabled raycaster that has a camera on its
 * object. Enabling and disabling keep a shared list up to date, and CastAll walks it in the order
 * of enabling, so hits are sorted by distance within one camera but not across cameras.
 */
#include "engine/ui/PhysicsRaycaster.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/EventSystem.h"

#include <algorithm>

namespace Engine {

namespace {

struct Casters {
    std::vector<const PhysicsRaycaster*> Live;
    std::vector<RaycastHit> Found;
};

} // namespace

void PhysicsRaycaster::Describe(TypeBuilder<PhysicsRaycaster>& type) {
    type.Base<Component>().Field("EventMask", &PhysicsRaycaster::m_EventMask);
}

void PhysicsRaycaster::CastAll(Vec2 screenPoint, std::vector<PointerHit>& hits) {
    auto& [live, found] = Immortal<Casters>();
    for (const PhysicsRaycaster* caster : live) {
        Camera* camera = caster->GetComponent<Camera>();
        if (!camera)
            continue;
        const ScreenRay ray = camera->ScreenPointToRay(screenPoint);
        // Near and far are depths along the view direction, so a slanted ray must be longer. With
        // near 1, far 101 and a ray 60 degrees off, it is 100 / 0.5 = 200.
        const float length =
            (camera->Far() - camera->Near()) / glm::dot(ray.Direction, camera->GetTransform().Forward());
        found.clear();
        Physics::RaycastAll(Ray{ray.Origin, ray.Direction}, found, length, caster->m_EventMask & camera->CullingMask());
        std::ranges::sort(found, {}, &RaycastHit::Distance);
        for (const RaycastHit& hit : found)
            hits.push_back({&hit.Collider->GetObject(), camera, hit.Point});
    }
}

void PhysicsRaycaster::OnEnable() {
    Immortal<Casters>().Live.push_back(this);
    EventSystem::Start();
}

void PhysicsRaycaster::OnDisable() {
    std::erase(Immortal<Casters>().Live, this);
}

} // namespace Engine
