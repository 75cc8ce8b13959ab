/*
 * Puts one level's placements into the scene and turns them into cell maps. `Preview` drives the
 * scene work: it fetches the level's layer, places the NPCs on it, then makes one `BoolMap` of the
 * water and derives both box colliders and shore pictures from it. Everything is positioned in the
 * layer's local space, where a cell is one unit square and the ground is the xz plane. `GetNpcMap`
 * and `ConvertToTileMap` only read the lists, so they work without any scene objects.
 */
#include "battle/world/LayerManager.h"
#include "battle/world/QMChapterData.h"
#include "battle/world/Quiltmap.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

using namespace Engine;

namespace {

// One bit for each neighbour, so that a set of them fits in one number and can be combined with
// `|`.
enum Side : unsigned { N = 1, S = 2, E = 4, W = 8, NE = 16, NW = 32, SE = 64, SW = 128 };

/// The picture for a quarter cell that has so many watery ones in its 3 by 3 block, and those among them.
struct ShoreRule {
    // Both limits are inclusive, and the count takes in the quarter itself: a full block has 9.
    int LeastCount;
    int MostCount;
    unsigned Needed;
    // A pointer to member, so one table serves every level, whichever pictures it has.
    QMCLevelData::Tile QMCLevelData::* Picture;
};

/// The first that fits counts.
constexpr ShoreRule ShoreRules[] = {
    {9, 9, 0, &QMCLevelData::fillTile},
    {8, 8, N | S | E | W | NW | NE | SE, &QMCLevelData::northEastInteriorCornerTile},
    {8, 8, N | S | E | W | NW | NE | SW, &QMCLevelData::northWestInteriorCornerTile},
    {8, 8, N | S | E | W | NE | SW | SE, &QMCLevelData::southEastInteriorCornerTile},
    {8, 8, N | S | E | W | NW | SW | SE, &QMCLevelData::southWestInteriorCornerTile},
    {6, 7, W | E | S | SW | SE, &QMCLevelData::northEdgeTile},
    {6, 7, N | W | E | NW | NE, &QMCLevelData::southEdgeTile},
    {6, 7, N | E | S | NE | SE, &QMCLevelData::westEdgeTile},
    {6, 7, N | W | S | NW | SW, &QMCLevelData::eastEdgeTile},
    {5, 5, E | S | SE | NW, &QMCLevelData::northWestExteriorCornerTile},
    {5, 5, W | S | SW | NE, &QMCLevelData::northEastExteriorCornerTile},
    {5, 5, N | W | NW | SE, &QMCLevelData::southEastExteriorCornerTile},
    {5, 5, N | E | NE | SW, &QMCLevelData::southWestExteriorCornerTile},
    {4, 4, E | S | SE, &QMCLevelData::northWestExteriorCornerTile},
    {4, 4, W | S | SW, &QMCLevelData::northEastExteriorCornerTile},
    {4, 4, N | W | NW, &QMCLevelData::southEastExteriorCornerTile},
    {4, 4, N | E | NE, &QMCLevelData::southWestExteriorCornerTile},
};

// The south-west quarter of a lone cell of water counts 4: itself and those to the N, E and NE.
// That fits the last rule and gives `southWestExteriorCornerTile`. Fewer than 4 fit no rule, and
// the result is null.
const ShoreRule* FindShoreRule(const BoolMap& water, int x, int y) {
    const int count = water.CountBlock(x, y);
    const Neighbours round = water.NeighboursOf(x, y);
    const unsigned set = round.North * N | round.South * S | round.East * E | round.West * W | round.NorthEast * NE |
                         round.NorthWest * NW | round.SouthEast * SE | round.SouthWest * SW;
    // Neighbours beyond the needed ones don't rule a picture out; only the count limits them. That
    // is how an edge still fits with a seventh watery quarter at one of its corners.
    for (const ShoreRule& rule : ShoreRules)
        if (count >= rule.LeastCount && count <= rule.MostCount && (set & rule.Needed) == rule.Needed)
            return &rule;
    return nullptr;
}

/// The object of that name, found or made, lying on the map if there is one.
SceneObject& LayerOnMap(const std::string& name) {
    // Reusing an object of that name keeps later calls from making a second layer. Without a map
    // in the scene the layer stays where it is, and only its scale is set.
    SceneObject* found = Scene::Find(name);
    SceneObject& layer = found ? *found : SceneObject::Create(name);
    if (Quiltmap* map = Scene::FindComponent<Quiltmap>()) {
        layer.GetTransform().SetParent(&map->WorldRoot(), /*keepWorldPlacement=*/false);
        layer.GetTransform().SetLocalPosition({});
    }
    layer.GetTransform().SetLocalScale(Vec3(1));
    return layer;
}

// Cell (3, 4) has its centre at (3.5, 0, 4.5) in the layer, which is converted to world space for
// the instantiation.
SceneObject& PlaceOnCell(const Template& source, int serialId, int x, int y, SceneObject& layer) {
    Transform& parent = layer.GetTransform();
    const Vec3 centre(static_cast<float>(x) + 0.5f, 0, static_cast<float>(y) + 0.5f);
    // In its place from the start, for the sake of its creation hooks.
    SceneObject& placed = source.Instantiate(parent.TransformPoint(centre), parent.Rotation(), &parent);
    placed.SetName(std::to_string(serialId));
    // Set again in local terms, so that the object ends exactly on the centre and unrotated
    // against its layer.
    placed.GetTransform().SetLocalPosition(centre);
    placed.GetTransform().SetLocalRotation({});

    const std::string& name = source.Root().Name();
    // Only a name that both starts with "Big_" and contains "Trap" goes without the added box;
    // either one alone still gets it.
    if (!name.starts_with("Big_") || name.find("Trap") == std::string::npos) {
        auto& box = placed.AddComponent<BoxCollider>();
        box.SetCenter({0, 0.75f, 0});
        box.SetSize({1, 1.5f, 1});
    }
    return placed;
}

// A pool at (12, 9) of 3 by 2 cells gets its object at (13.5, 0, 10), the middle of its floor. The
// box is raised by half its height, so it reaches from 0 to 1.
void AddWaterCollider(const CellRect& pool, Transform& layer) {
    const Vec3 size(pool.Width, 1, pool.Height);
    SceneObject& object = SceneObject::Create("WaterCollider", &layer);
    object.GetTransform().SetLocalPosition(Vec3(pool.X, 0, pool.Y) + Vec3(size.x, 0, size.z) * 0.5f);
    object.SetLayer(LayerManager::WaterLayerId);
    auto& box = object.AddComponent<BoxCollider>();
    box.SetSize(size);
    box.SetCenter({0, 0.5f, 0});
}

/// One for each rectangle, grown first to the east and then to the north.
void AddWaterColliders(const BoolMap& water, Transform& layer) {
    BoolMap covered(water.Width(), water.Height());
    water.ForEachSet([&](int x, int y) {
        // An earlier rectangle has this cell already. Growth itself looks at the water alone, so
        // rectangles may overlap.
        if (covered[x][y])
            return;
        CellRect pool{x, y, 0, 0};
        // Ends at the map's border only because `IsSet` is expected to be false out there.
        while (water.IsSet(x + pool.Width, y))
            ++pool.Width;
        const auto isWatery = [&](int row) {
            for (int column = x; column < x + pool.Width; ++column)
                if (!water.IsSet(column, row))
                    return false;
            return true;
        };
        // The height starts at 0, so the first pass takes row `y` itself, which the widening has
        // just found watery, and marks it as covered too.
        for (; isWatery(y + pool.Height); ++pool.Height)
            for (int column = x; column < x + pool.Width; ++column)
                covered[column][y + pool.Height] = true;
        AddWaterCollider(pool, layer);
    });
}

void AddWaterTiles(const QMCLevelData& level, const BoolMap& water, Transform& layer) {
    // Hides the enum `Side` within this function.
    constexpr float Side = 0.5f;
    const BoolMap quarters = water.Subdivided();
    for (int i = 0; i < quarters.Width(); ++i) {
        for (int j = 0; j < quarters.Height(); ++j) {
            const ShoreRule* rule = FindShoreRule(quarters, i, j);
            if (!rule)
                continue;
            SceneObject& tile = SceneObject::Create("Tile", &layer);
            // Quarter 3 has its centre at 1.75, in the right half of cell 1.
            tile.GetTransform().SetLocalPosition(Side * Vec3(i, 0, j) + Vec3(Side / 2, 0, Side / 2));
            tile.GetTransform().SetLocalEulerAngles({90, 0, 0});
            auto& renderer = tile.AddComponent<SpriteRenderer>();
            renderer.SetSprite(level.*rule->Picture);
            renderer.SetSize(Vec2(Side));
        }
    }
}

// Placements outside the map are dropped without an error.
void SetInside(BoolMap& map, int x, int y) {
    if (x >= 0 && y >= 0 && x < map.Width() && y < map.Height())
        map[x][y] = true;
}

} // namespace

int QMCLevelData::GetEntityCount(QMC::EntityType type) const {
    return static_cast<int>(std::ranges::count(EntityList, type, &QMC::EntityData::entityType));
}

// The layer is searched for and put under the map only while the handle is empty; later calls
// return it as it stands.
SceneObject& QMCLevelData::GetLevelLayer() {
    if (!levelLayer)
        levelLayer = &LayerOnMap("Npc_layer");
    return *levelLayer;
}

BoolMap QMCLevelData::GetNpcMap(int width, int height) const {
    BoolMap map(width, height);
    for (const QMC::NPCData& npc : NpcList)
        SetInside(map, npc.x, npc.y);
    return map;
}

BoolMap QMCLevelData::ConvertToTileMap(int width, int height) const {
    BoolMap map(width, height);
    for (const Vec2Int& cell : tileMap)
        SetInside(map, cell.x, cell.y);
    return map;
}

void QMCLevelData::Preview(int mapWidth, int mapHeight, bool previewEnemy, bool /*isIngame*/) {
    SceneObject& layer = GetLevelLayer();
    for (QMC::NPCData& npc : NpcList) {
        // Recorded even for an NPC without a template, whose `target` becomes null.
        npc.npcLayer = &layer;
        npc.target = npc.Source ? &PlaceOnCell(*npc.Source, npc.serialId, npc.x, npc.y, layer) : nullptr;
    }

    const BoolMap water = ConvertToTileMap(mapWidth, mapHeight);
    AddWaterColliders(water, layer.GetTransform());
    AddWaterTiles(*this, water, layer.GetTransform());

    if (!previewEnemy)
        return;
    // The roots are looked up anew for each entity; the first one of a kind makes its root if the
    // scene has none.
    for (const QMC::EntityData& entity : EntityList)
        if (entity.Source)
            PlaceOnCell(*entity.Source, entity.serialId, entity.x, entity.y,
                        LayerOnMap(entity.entityType == QMC::EntityType::Enemy ? "EnemyRoot" : "PlayerRoot"));
}
