/*
 * Answers where cells lie in the world and which of them are free on the current level. `Survey`
 * joins the playable area with the cells taken by NPCs and water and keeps the result, on which
 * `CheckPosEmpty` relies. The ring searches build on that and share one buffer, `m_Ring`, so each
 * call overwrites the answer of the one before. Depth is stretched: a row takes up `DepthStretch`
 * times the cell size along z.
 */
#include "battle/world/Quiltmap.h"

#include "battle/world/GameLogic.h"
#include "battle/world/QMChapterData.h"
#include "engine/core/Assert.h"
#include "engine/core/Describe.h"

using namespace Engine;

// Both constants describe the same stretch; changing only one stops the build.
static_assert(GameLogic::Hight_Fix == TileMapGenerator::DepthStretch);

// A `curLevel` of -1 means that no level is chosen. Null also comes back when the chapter has no
// such level and group.
QMCLevelData* Quiltmap::levelData() const {
    return chapterData && curLevel != -1 ? chapterData->GetLevelData(curLevel, curGroup) : nullptr;
}

Rect Quiltmap::GetMapRectFromBlueprintLayer(std::string_view layerName) const {
    if (!HasBlueprint())
        return DefaultRect;
    std::optional<Vec2Int> low;
    Vec2Int high(0);
    LayerMap(layerName).ForEachSet([&](int x, int y) {
        const Vec2Int cell(x, y);
        // `low` stays unset until the first cell, as a start of 0 would always win the minimum. An
        // empty layer ends up as one cell at (0, 0).
        low = glm::min(low.value_or(cell), cell);
        high = glm::max(high, cell);
    });
    const Vec2 corner(low.value_or(Vec2Int(0)));
    // Both end cells count, hence the 1: columns 2 to 4 are three cells wide.
    const Vec2 size = CellSize() * (Vec2(high) - corner + 1.0f);
    return {corner.x, corner.y, size.x, size.y};
}

const Quiltmap::Surveyed& Quiltmap::Survey() const {
    Surveyed& known = m_Surveyed;
    const QMCLevelData* level = levelData();
    const std::size_t placementCount = level ? level->NpcList.size() + level->tileMap.size() : 0;
    // Placements are compared by number only, so moving one without adding or removing any keeps
    // the old survey.
    if (known.Map == qmcAsset() && known.Chapter == chapterData && known.Level == level &&
        known.PlacementCount == placementCount)
        return known;

    const int width = qmcAsset() ? qmcAsset()->MapWidth : 0, height = qmcAsset() ? qmcAsset()->MapHeight : 0;
    known = {.Map = qmcAsset(),
             .Chapter = chapterData,
             .Level = level,
             .PlacementCount = placementCount,
             .Playable = GetMapRectFromBlueprintLayer(PlayableLayer),
             .Occupied = level ? level->GetNpcMap(width, height).UnitedWith(level->ConvertToTileMap(width, height))
                               : BoolMap(width, height)};
    return known;
}

Vec2Int Quiltmap::GetCellPosition(Vec3 position) const {
    TARN_ASSERT(IsFinite(position), position);
    return {static_cast<int>(position.x / CellSize()), static_cast<int>(position.z / (DepthStretch * CellSize()))};
}

// Gives the cell's centre: with a cell size of 1, column 3 lies at x = 3.5, which
// `GetCellPosition` takes back to 3.
Vec3 Quiltmap::GetWorldPosition(Vec2Int cell) const {
    const float size = CellSize();
    const Vec2 corner = size * Vec2(cell);
    return {corner.x + 0.5f * size, 0, DepthStretch * corner.y + 0.5f * (DepthStretch * size)};
}

bool Quiltmap::CheckPosEmpty(Vec2Int cell) const {
    if (!HasBlueprint())
        return true;
    const BoolMap& occupied = Survey().Occupied;
    // Cells outside the map count as occupied.
    return cell.x >= 0 && cell.y >= 0 && cell.x < occupied.Width() && cell.y < occupied.Height() &&
           !occupied[cell.x][cell.y];
}

const std::vector<Vec2Int>& Quiltmap::GetRoundEmptyCells(Vec3 position, int min, int max, bool containPos) const {
    const Rect& area = PlayableRect();
    // Without blueprint layers the cell size doesn't count.
    const Vec2Int centre = HasBlueprint() ? GetCellPosition(position) : Vec2Int(position.x, position.z / DepthStretch);
    const Vec2Int first = glm::max(centre - max, Vec2Int(area.Min()));
    const Vec2Int last = glm::min(centre + max, Vec2Int(area.Max() - 1.0f));

    m_Ring.clear();
    for (int x = first.x; x <= last.x; ++x) {
        for (int y = first.y; y <= last.y; ++y) {
            const Vec2Int cell(x, y);
            // The ring is square: a `min` of 1 and a `max` of 2 leave 25 - 9 = 16 cells at most.
            // From a `min` of 0 on, the centre is always inner, so `containPos` matters only for a
            // negative one.
            const bool isInner = std::abs(x - centre.x) <= min && std::abs(y - centre.y) <= min;
            if (!isInner && CheckPosEmpty(cell) && (containPos || cell != centre))
                m_Ring.push_back(cell);
        }
    }
    return m_Ring;
}

const std::vector<Vec2Int>& Quiltmap::GetRoundEmptyCells(Vec3 position, int min, int max, float radius,
                                                         bool containPos) const {
    GetRoundEmptyCells(position, min, max, containPos);
    if (!HasBlueprint())
        return m_Ring;
    const Vec2 low = PlayableRect().Min(), high = PlayableRect().Max();
    // Drops cells where a circle of `radius` would cross the playable area's border. Rows are
    // stretched first, so that the radius means the same length both ways.
    std::erase_if(m_Ring, [&](Vec2Int cell) {
        constexpr double Stretch = 1.23; // rows are tested in double precision
        const auto x = static_cast<float>(cell.x);
        const double z = Stretch * cell.y;
        return x - radius < low.x || x + radius > high.x || z - radius < Stretch * low.y ||
               z + radius > Stretch * high.y;
    });
    return m_Ring;
}

void Quiltmap::Describe(TypeBuilder<Quiltmap>& type) {
    type.Name("QMC.Quiltmap")
        .Base<TileMapGenerator>()
        .Field("chapterData", &Quiltmap::chapterData)
        .Field("curLevel", &Quiltmap::curLevel)
        .Field("curGroup", &Quiltmap::curGroup);
}
