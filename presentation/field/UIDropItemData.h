#pragma once

#include "engine/core/Math.h"

#include <functional>

/// Where a drop comes from.
enum class RewardType { Normal, ChapterDrop, EliteChapterDrop, LevelDrop, AIDrop, BossDrop, StageLevelUp };

/// One dropped item, as the drop logic hands it to a pickup: `UIDropItemData{position, id, count, type}`.
struct UIDropItemData {
    /// Where it appears, in the world.
    Engine::Vec3 m_BasePos{0};
    /// A row of the table `Item`.
    int m_ID = 0;
    int m_Count = 0;
    RewardType m_RewardType = RewardType::Normal;

    static const UIDropItemData ZeroItem;

    friend bool operator==(const UIDropItemData&, const UIDropItemData&) = default;
};

inline const UIDropItemData UIDropItemData::ZeroItem{};

template <>
struct std::hash<UIDropItemData> {
    std::size_t operator()(const UIDropItemData& data) const {
        std::size_t mixed = 0;
        for (const float coordinate : {data.m_BasePos.x, data.m_BasePos.y, data.m_BasePos.z})
            mixed = mixed * 31 + std::hash<float>()(coordinate);
        for (const int number : {data.m_ID, data.m_Count, static_cast<int>(data.m_RewardType)})
            mixed = mixed * 31 + std::hash<int>()(number);
        return mixed;
    }
};
