#pragma once

#include "engine/scene/SceneObject.h"

namespace LumoFramework {

/// Writes the language text of one id into the text of its object, each time it becomes active and when the language
/// changes.
class UILanguageText : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<UILanguageText>& type);

    /// An id without text leaves what is shown.
    void Refresh();

    int m_LanguageId = -1;

protected:
    void OnEnable() override { Refresh(); }
};

} // namespace LumoFramework
