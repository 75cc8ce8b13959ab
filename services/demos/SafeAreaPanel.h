#pragma once

#include "engine/ui/UIComponent.h"

/// Gives its rectangle the full height between its anchors: no device of this build has a notch to keep clear of.
class SafeAreaPanel : public Engine::UIComponent {
public:
    static bool IsIphoneX() { return false; }

protected:
    void OnStart() override {
        Engine::RectTransform& rect = GetRectTransform();
        rect.SetOffsets({rect.OffsetMin().x, 0}, {rect.OffsetMax().x, 0});
    }
};
