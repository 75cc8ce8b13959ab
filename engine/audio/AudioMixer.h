#pragma once

#include "engine/core/Asset.h"

namespace Engine {

/// A volume that the sources routed to it share.
struct AudioMixerGroup : Object {
    static void Describe(TypeBuilder<AudioMixerGroup>& type);

    std::string Name;
    /// From 0 to 1.
    float Volume = 1;
};

/// Named groups with their volumes, stored as `{ "Groups": { "music": 0.8, "sfx": 1 } }`.
class AudioMixer : public Asset {
public:
    static void Describe(TypeBuilder<AudioMixer>& type);
    static std::shared_ptr<AudioMixer> Decode(const AssetSource& source);

    /// Null when there is none of that name.
    std::shared_ptr<AudioMixerGroup> FindGroup(std::string_view name) const;

private:
    std::vector<std::shared_ptr<AudioMixerGroup>> m_Groups;
};

} // namespace Engine
