#pragma once

#include "engine/render/DrawList.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Darkens, tints and blurs the whole picture, by its weight. It belongs to the camera on its object or the nearest
/// above it, else to the main camera; an overlay camera's volume acts on what lies beneath that camera's own drawing.
/// Fields: "Weight", "Darken" and "Blur" (all from 0 to 1), "Tint".
class Volume : public Component, private Drawable {
public:
    static void Describe(TypeBuilder<Volume>& type);

    /// 0 changes nothing.
    float Weight() const { return m_Weight; }
    void SetWeight(float weight) { m_Weight = weight; }

protected:
    void OnEnable() override { SetShown(true); }
    void OnDisable() override { SetShown(false); }

private:
    void Submit(DrawList& list) override;

    float m_Weight = 1;
    float m_Darken = 0;
    float m_Blur = 0;
    Color m_Tint;
};

} // namespace Engine
