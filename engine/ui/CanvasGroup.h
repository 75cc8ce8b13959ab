#pragma once

#include "engine/ui/UIComponent.h"

namespace Engine {

/// Fades, or switches the input of, everything on its object and below it.
class CanvasGroup : public UIComponent {
public:
    static void Describe(TypeBuilder<CanvasGroup>& type);

    /// What a chain of groups comes to.
    struct Effect {
        /// At 0 nothing is drawn, but touches are still taken.
        float Alpha = 1;
        /// False switches the controls off.
        bool Interactable = true;
        /// False lets touches through.
        bool CatchesRays = true;

        Effect Then(const CanvasGroup* group) const;
    };
    /// The effect of the enabled groups on `transform`'s object and its ancestors.
    static Effect Above(Transform& transform);

    float Alpha() const { return m_Alpha; }
    /// Clamped to [0, 1].
    void SetAlpha(float alpha) { m_Alpha = glm::clamp(alpha, 0.0f, 1.0f); }
    bool Interactable() const { return m_Interactable; }
    void SetInteractable(bool interactable) { m_Interactable = interactable; }
    bool CatchesRays() const { return m_CatchesRays; }
    void SetCatchesRays(bool catches) { m_CatchesRays = catches; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float m_Alpha = 1;
    bool m_Interactable = true;
    bool m_CatchesRays = true;
};

inline CanvasGroup::Effect CanvasGroup::Effect::Then(const CanvasGroup* group) const {
    if (!group)
        return *this;
    return {Alpha * group->m_Alpha, Interactable && group->m_Interactable, CatchesRays && group->m_CatchesRays};
}

} // namespace Engine
