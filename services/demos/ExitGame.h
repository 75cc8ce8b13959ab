#pragma once

#include "engine/ui/Text.h"

#include <optional>

/// On a text: the back key shows a hint that fades, and a second press before it is gone ends the program.
class ExitGame : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<ExitGame>& type);

protected:
    void OnStart() override;

private:
    void OnFrame(float deltaTime) override;

    /// The share of the fade that passes in a second.
    float fadingSpeed = 0.5f;
    Engine::Handle<Engine::Text> m_Text;
    float m_OwnAlpha = 1;
    /// In game time; none while no fade runs.
    std::optional<double> m_FadeStart;
};
