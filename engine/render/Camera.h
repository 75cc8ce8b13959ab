#pragma once

#include "engine/scene/Component.h"

namespace Engine {

/// A half line in the world; its direction has length 1.
struct ScreenRay {
    Vec3 Origin;
    Vec3 Direction;
};

/// Looks along its object's forward axis and fills the screen. The main camera is drawn first, then the overlay cameras
/// of its stack, each over all before it. Its stored fields are named like its accessors.
class Camera : public Component {
public:
    static void Describe(TypeBuilder<Camera>& type);

    /// The enabled camera tagged "MainCamera", else the first enabled one that is no overlay; null when there is none.
    static Camera* Main();

    bool Orthographic() const { return m_Orthographic; }
    void SetOrthographic(bool orthographic) { m_Orthographic = orthographic; }
    /// Half the height of what an orthographic camera sees, in world units.
    float OrthographicSize() const { return m_OrthographicSize; }
    void SetOrthographicSize(float size) { m_OrthographicSize = size; }
    /// From the lower to the upper edge of a perspective view, in degrees.
    float FieldOfView() const { return m_FieldOfView; }
    void SetFieldOfView(float degrees) { m_FieldOfView = degrees; }
    /// Nothing nearer or farther is drawn.
    float Near() const { return m_Near; }
    float Far() const { return m_Far; }
    /// The screen's width over its height.
    float Aspect() const;
    /// Half the width and height of the view at that depth, in world units.
    Vec2 HalfExtentsAt(float depth) const;

    /// An overlay has none.
    Color Background() const { return m_Background; }
    void SetBackground(Color color) { m_Background = color; }
    /// One bit for each layer that it draws; −1 for all.
    int CullingMask() const { return m_CullingMask; }
    void SetCullingMask(int mask) { m_CullingMask = mask; }
    /// An overlay is drawn only as part of the main camera's stack.
    bool Overlay() const { return m_Overlay; }
    void SetOverlay(bool overlay) { m_Overlay = overlay; }
    /// From 0 to 1: how much an overlay blurs the picture beneath it, whenever it has something to draw.
    float Blur() const { return m_Blur; }

    const std::vector<Handle<Camera>>& Stack() const { return m_Stack; }
    /// Appends an overlay, unless it is in the stack already.
    void AddToStack(Camera& overlay);
    void RemoveFromStack(Camera& overlay);

    // The viewport runs from (0, 0) at the lower left to (1, 1); z is the depth along the camera's forward axis.
    Vec3 WorldToViewportPoint(Vec3 world) const;
    Vec3 ViewportToWorldPoint(Vec3 viewport) const;
    Vec3 WorldToScreenPoint(Vec3 world) const;
    Vec3 ScreenToWorldPoint(Vec3 screen) const;
    Vec3 ScreenToViewportPoint(Vec3 screen) const;
    Vec3 ViewportToScreenPoint(Vec3 viewport) const;
    /// From the near plane through that screen point.
    ScreenRay ScreenPointToRay(Vec2 screen) const;

    /// From the world to clip space.
    Mat4 ViewProjection() const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    bool m_Orthographic = false;
    bool m_Overlay = false;
    float m_OrthographicSize = 5;
    float m_FieldOfView = 60;
    float m_Near = 0.3f;
    float m_Far = 1000;
    float m_Blur = 0;
    int m_CullingMask = -1;
    Color m_Background{0.11f, 0.15f, 0.23f};
    std::vector<Handle<Camera>> m_Stack;
};

} // namespace Engine
