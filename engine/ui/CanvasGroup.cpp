/*
 * Enabled groups register in the parts of their rect, and Above folds those on the way up to the
 * top into one effect.
 */
#include "engine/ui/CanvasGroup.h"

#include "engine/core/Describe.h"

namespace Engine {

void CanvasGroup::Describe(TypeBuilder<CanvasGroup>& type) {
    type.Base<UIComponent>()
        .Field("Alpha", &CanvasGroup::m_Alpha, &CanvasGroup::SetAlpha)
        .Field("Interactable", &CanvasGroup::m_Interactable)
        .Field("CatchesRays", &CanvasGroup::m_CatchesRays);
}

CanvasGroup::Effect CanvasGroup::Above(Transform& transform) {
    Effect effect;
    // Alphas multiply and switches must all be on, so two groups at 0.5 give 0.25, and one
    // switched off cannot be overruled.
    for (Transform* at = &transform; at; at = at->Parent())
        if (RectTransform* rect = RectTransform::Of(at))
            effect = effect.Then(rect->LiveParts().Group);
    return effect;
}

void CanvasGroup::OnEnable() {
    UIComponent::OnEnable();
    GetRectTransform().LiveParts().Group = this;
}

void CanvasGroup::OnDisable() {
    GiveUp(&RectTransform::Parts::Group);
    UIComponent::OnDisable();
}

} // namespace Engine
