/*
 * Reads a mixer from JSON and looks its groups up by name. The groups are handed out as shared
 * pointers, so a new volume set on one reaches every source that holds it.
 */
#include "engine/audio/AudioMixer.h"

#include "engine/core/Describe.h"
#include "engine/core/Json.h"

#include <algorithm>

namespace Engine {

void AudioMixerGroup::Describe(TypeBuilder<AudioMixerGroup>& type) {
    type.Property("Name", &AudioMixerGroup::Name).Field("Volume", &AudioMixerGroup::Volume);
}

void AudioMixer::Describe(TypeBuilder<AudioMixer>& type) {
    type.Base<Asset>().Method("FindGroup", &AudioMixer::FindGroup);
}

// An absent "Groups" is an error, an empty one gives a mixer without groups.
std::shared_ptr<AudioMixer> AudioMixer::Decode(const AssetSource& source) {
    const auto members = ValueAs<ValueMap>(ParseJson(source.Bytes));
    const Value* groups = FindEntry(members, "Groups");
    if (!groups)
        throw ContentError("it has no \"Groups\"");
    auto mixer = std::make_shared<AudioMixer>();
    for (const auto& [name, volume] : ValueAs<ValueMap>(*groups)) {
        AudioMixerGroup& group = *mixer->m_Groups.emplace_back(std::make_shared<AudioMixerGroup>());
        group.Name = name.ToString();
        group.Volume = ValueAs<float>(volume);
    }
    return mixer;
}

// Compares whole names from the front, so the first of two equal names wins.
std::shared_ptr<AudioMixerGroup> AudioMixer::FindGroup(std::string_view name) const {
    const auto found = std::ranges::find(m_Groups, name, &AudioMixerGroup::Name);
    return found == m_Groups.end() ? nullptr : *found;
}

} // namespace Engine
