#pragma once

#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"

namespace Engine {
class Text;
}

/// The scene "sample": a tank on a turntable, and a panel whose button makes it hop. The smallest example of a
/// component that a template fills and binds.
class SampleDemo : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<SampleDemo>& type);

    void Hop();

private:
    void OnFrame(float deltaTime) override;

    Engine::Handle<Engine::Transform> m_Tank;
    Engine::Handle<Engine::Text> m_Counter;
    float m_DegreesPerSecond = 30;
    int m_Hops = 0;
    Engine::Tween m_Hop;
};
