#include "engine/render/Camera.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/scene/SceneObject.h"
#include "engine/window/Screen.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>

#include <algorithm>

namespace Engine {

namespace {

struct EnabledCameras : std::vector<Camera*> {};

} // namespace

void Camera::Describe(TypeBuilder<Camera>& type) {
    type.Base<Component>()
        .Field("Orthographic", &Camera::m_Orthographic)
        .Field("OrthographicSize", &Camera::m_OrthographicSize)
        .Field("FieldOfView", &Camera::m_FieldOfView)
        .Field("Near", &Camera::m_Near)
        .Field("Far", &Camera::m_Far)
        .Field("Background", &Camera::m_Background)
        .Field("CullingMask", &Camera::m_CullingMask)
        .Field("Overlay", &Camera::m_Overlay)
        .Field("Blur", &Camera::m_Blur)
        .Field("Stack", &Camera::m_Stack)
        .Property("Aspect", &Camera::Aspect)
        .StaticProperty("Main", &Camera::Main)
        .Method("AddToStack", &Camera::AddToStack)
        .Method("RemoveFromStack", &Camera::RemoveFromStack)
        .Method("WorldToViewportPoint", &Camera::WorldToViewportPoint)
        .Method("ViewportToWorldPoint", &Camera::ViewportToWorldPoint)
        .Method("WorldToScreenPoint", &Camera::WorldToScreenPoint)
        .Method("ScreenToWorldPoint", &Camera::ScreenToWorldPoint)
        .Method("ScreenToViewportPoint", &Camera::ScreenToViewportPoint)
        .Method("ViewportToScreenPoint", &Camera::ViewportToScreenPoint);
}

Camera* Camera::Main() {
    Camera* untagged = nullptr;
    for (Camera* camera : Immortal<EnabledCameras>()) {
        if (camera->GetObject().Tag() == "MainCamera")
            return camera;
        if (!untagged && !camera->m_Overlay)
            untagged = camera;
    }
    return untagged;
}

float Camera::Aspect() const {
    return Screen::Size().x / Screen::Size().y;
}

Vec2 Camera::HalfExtentsAt(float depth) const {
    const float half = m_Orthographic ? m_OrthographicSize : depth * std::tan(glm::radians(m_FieldOfView) / 2);
    return {half * Aspect(), half};
}

void Camera::AddToStack(Camera& overlay) {
    std::erase(m_Stack, Handle<Camera>());
    if (&overlay != this && std::ranges::find(m_Stack, Handle(&overlay)) == m_Stack.end())
        m_Stack.emplace_back(&overlay);
}

void Camera::RemoveFromStack(Camera& overlay) {
    std::erase(m_Stack, Handle(&overlay));
}

Vec3 Camera::WorldToViewportPoint(Vec3 world) const {
    const Vec3 seen = GetTransform().InverseTransformDirection(world - GetTransform().Position());
    const Vec2 half = HalfExtentsAt(seen.z);
    return {half.y == 0 ? Vec2(0.5f) : 0.5f + Vec2(seen) / (2.0f * half), seen.z};
}

Vec3 Camera::ViewportToWorldPoint(Vec3 viewport) const {
    const Vec3 seen((Vec2(viewport) - 0.5f) * 2.0f * HalfExtentsAt(viewport.z), viewport.z);
    return GetTransform().Position() + GetTransform().TransformDirection(seen);
}

Vec3 Camera::WorldToScreenPoint(Vec3 world) const {
    return ViewportToScreenPoint(WorldToViewportPoint(world));
}

Vec3 Camera::ScreenToWorldPoint(Vec3 screen) const {
    return ViewportToWorldPoint(ScreenToViewportPoint(screen));
}

Vec3 Camera::ScreenToViewportPoint(Vec3 screen) const {
    return screen / Vec3(Screen::Size(), 1);
}

Vec3 Camera::ViewportToScreenPoint(Vec3 viewport) const {
    return viewport * Vec3(Screen::Size(), 1);
}

ScreenRay Camera::ScreenPointToRay(Vec2 screen) const {
    const Vec2 slope = m_Orthographic ? Vec2() : (screen / Screen::Size() - 0.5f) * 2.0f * HalfExtentsAt(1);
    return {ScreenToWorldPoint({screen, m_Near}), GetTransform().TransformDirection(glm::normalize(Vec3(slope, 1)))};
}

Mat4 Camera::ViewProjection() const {
    const Vec2 half = HalfExtentsAt(m_Near);
    const Mat4 projection = m_Orthographic ? glm::orthoLH_NO(-half.x, half.x, -half.y, half.y, m_Near, m_Far)
                                           : glm::frustumLH_NO(-half.x, half.x, -half.y, half.y, m_Near, m_Far);
    return projection *
           glm::translate(glm::mat4_cast(glm::conjugate(GetTransform().Rotation())), -GetTransform().Position());
}

void Camera::OnEnable() {
    Immortal<EnabledCameras>().push_back(this);
}

void Camera::OnDisable() {
    std::erase(Immortal<EnabledCameras>(), this);
}

} // namespace Engine
