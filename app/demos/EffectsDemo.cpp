/*
 * Plays a particle blast, a flash on a tank's meshes and a darkness that fades in and out. Blast
 * acts at once, while Flash and SwitchDarkness only set a field that OnFrame turns into gradual
 * changes.
 */
#include "app/demos/EffectsDemo.h"

#include "engine/core/Describe.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/effects/Volume.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

using namespace Engine;

namespace {

constexpr float FullFlash = 2;
constexpr float FadeSeconds = 0.3f;

} // namespace

void EffectsDemo::Describe(TypeBuilder<EffectsDemo>& type) {
    type.Base<Component>()
        .Field("BlastObject", &EffectsDemo::m_Blast)
        .Field("Tank", &EffectsDemo::m_Tank)
        .Field("Darkness", &EffectsDemo::m_Darkness)
        .Method("Blast", &EffectsDemo::Blast)
        .Method("Flash", &EffectsDemo::Flash)
        .Method("SwitchDarkness", &EffectsDemo::SwitchDarkness);
}

void EffectsDemo::Blast() {
    std::vector<ParticleSystem*> systems;
    m_Blast->GetComponentsInChildren(systems);
    for (ParticleSystem* system : systems) {
        // Rewinds first, so that a blast still playing starts over.
        system->SetTime(0);
        system->Play();
    }
}

void EffectsDemo::Flash() {
    m_Flash = FullFlash;
}

void EffectsDemo::SwitchDarkness() {
    m_Dark = !m_Dark;
}

void EffectsDemo::OnFrame(float deltaTime) {
    // A frame of 0.03 seconds gives 0.1, which moves the darkness by 0.1 and the flash by 0.2.
    const float fade = deltaTime / FadeSeconds;
    m_Darkness->SetWeight(std::clamp(m_Darkness->Weight() + (m_Dark ? fade : -fade), 0.0f, 1.0f));
    // The frame that reaches 0 still writes it to the meshes; later ones stop here.
    if (m_Flash == 0)
        return;
    m_Flash = std::max(m_Flash - FullFlash * fade, 0.0f);
    std::vector<MeshRenderer*> meshes;
    m_Tank->GetComponentsInChildren(meshes);
    for (MeshRenderer* mesh : meshes)
        mesh->Overrides().SetFloat("_Power", m_Flash);
}
