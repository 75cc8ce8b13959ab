/*
 * Turns its own object a little each frame and counts hops on a label, moving the tank by tween.
 */
#include "app/demos/SampleDemo.h"

#include "engine/core/Describe.h"
#include "engine/ui/Text.h"

using namespace Engine;

void SampleDemo::Describe(TypeBuilder<SampleDemo>& type) {
    type.Base<Component>()
        .Field("Tank", &SampleDemo::m_Tank)
        .Field("Counter", &SampleDemo::m_Counter)
        .Field("DegreesPerSecond", &SampleDemo::m_DegreesPerSecond)
        .Method("Hop", &SampleDemo::Hop);
}

void SampleDemo::OnFrame(float deltaTime) {
    // Scaled by the frame's time, so the speed doesn't depend on the frame rate: 30 degrees per
    // second over 0.02 s turn it by 0.6.
    GetTransform().SetRotation(AngleAxis(m_DegreesPerSecond * deltaTime, AxisUp) * GetTransform().Rotation());
}

void SampleDemo::Hop() {
    m_Counter->SetText("Hops: " + std::to_string(++m_Hops));
    // A hop still under way is ended first, or two sequences would move the same Y.
    m_Hop.Kill();
    m_Hop = Tween::Sequence()
                .Append(Tween::LocalMove(*m_Tank, Tween::Axis::Y, 1.2f, 0.25f))
                .Append(Tween::LocalMove(*m_Tank, Tween::Axis::Y, 0, 0.6f).SetEase(Ease::OutBounce));
}
