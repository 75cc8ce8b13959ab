#pragma once

#include <optional>
#include <string_view>

namespace LumoFramework {

/// What the sound commands ask of the shared data object with id `DataId`: the application's table of sounds.
class ISoundTable {
public:
    static constexpr int DataId = 46;

    struct Row {
        /// The mixer group; empty for the default output.
        std::string_view GroupName;
        /// From 0, flat, to 1, placed in the world.
        float SpatialBlend = 0;
    };

    /// The first row of that sound name.
    virtual std::optional<Row> FindSound(std::string_view audioName) const = 0;

protected:
    ~ISoundTable() = default;
};

} // namespace LumoFramework
