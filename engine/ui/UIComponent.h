#pragma once

#include "engine/ui/RectTransform.h"

namespace Engine {

/// A component of an object with a rect transform. While it is enabled it hears of changes to the rectangle, and can
/// put work off until the layout pass. Overrides of `OnEnable` and `OnDisable` call their base's.
class UIComponent : public Component {
public:
    static void Describe(TypeBuilder<UIComponent>& type);

    /// Throws when the object has a plain transform.
    RectTransform& GetRectTransform() const;

    /// Does all layout work that is waiting, so that sizes and positions can be read. Runs by itself in every frame.
    static void UpdateLayout();

protected:
    void OnEnable() override;
    void OnDisable() override;

    // The next three must not change the hierarchy, nor enable or disable anything: `OnLayout` may.
    /// The element's own size or pivot has changed.
    virtual void OnRectChanged() {}
    /// A child came, went, moved among its siblings, was switched on or off, or changed its size.
    virtual void OnChildrenChanged() {}
    virtual void OnParentChanged() {}

    /// Has `OnLayout` run once in the next layout pass. Does nothing while the component isn't enabled.
    void RequestLayout();
    virtual void OnLayout() {}

    /// Empties its place among the rect transform's live parts, unless another component has taken that since.
    template <class T>
    void GiveUp(T* RectTransform::Parts::* place) {
        if (RectTransform* rect = RectTransform::Of(&GetTransform()); rect && rect->LiveParts().*place == this)
            rect->LiveParts().*place = nullptr;
    }

private:
    friend class RectTransform;

    UIComponent* m_NextListener = nullptr;
    bool m_LayoutRequested = false;
};

} // namespace Engine
