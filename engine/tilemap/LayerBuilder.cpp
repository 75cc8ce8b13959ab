/*
 * Turns one layer of a tile map into scene content under a holder. Object layers become one object
 * per cell; the others get box colliders from merged rectangles and, barriers aside, a single mesh
 * painted cell by cell. The preview uses the same painter but makes no colliders. Throughout, the
 * map's y becomes the world's z, and cell coordinates are multiplied by the cell size while
 * heights are not.
 */
#include "engine/tilemap/LayerBuilder.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Template.h"

#include <glm/ext/matrix_transform.hpp>

namespace Engine {

namespace {

/// A wall stops shots at least up to here, however low it looks.
constexpr float LeastWallHeight = 1.5f;
constexpr float ImpassableHeight = 20;
constexpr std::string_view TerrainTag = "Terrain";

// A share of 0 keeps the colour and 1 gives white; alpha stays as it is.
Color Lighter(Color color, float share) {
    return Lerp(color, {1, 1, 1, color.a}, share);
}

Color Darker(Color color, float share) {
    return Lerp(color, {0, 0, 0, color.a}, share);
}

/// Collects the look of one layer in one mesh. Rectangles are in cells, heights in world units.
class Painter {
public:
    explicit Painter(float cellSize) : m_CellSize(cellSize) {}

    // `Add` puts a shape's middle at bottom + height / 2, so starting half a unit lower with a
    // height of 1 brings the plane to exactly `height`.
    void Flat(const Rect& area, float height, Color color) { Add(Primitive::Plane, area, height - 0.5f, 1, color); }
    void Block(Primitive shape, const Rect& area, float bottom, float top, Color color) {
        Add(shape, area, bottom, top - bottom, color);
    }

    /// Covers a cell of `cells`, but for a margin towards the cells that aren't set.
    void Inlay(const BoolMap& cells, int x, int y, float margin, float height, Color color) {
        // Cuts the cell into nine pieces; a margin of 0.16 gives strips of 0.16, 0.68 and 0.16. A
        // side piece needs the neighbour on its side, a corner piece both sides and the diagonal,
        // so inlays of adjoining cells meet without a seam and a lone cell shows only its middle.
        // The margin must stay below 0.5.
        const float starts[] = {0, margin, 1 - margin}, sizes[] = {margin, 1 - 2 * margin, margin};
        for (int i = 0; i < 3; ++i)
            for (int j = 0; j < 3; ++j)
                if (cells.IsSet(x + i - 1, y) && cells.IsSet(x, y + j - 1) && cells.IsSet(x + i - 1, y + j - 1))
                    Flat({x + starts[i], y + starts[j], sizes[i], sizes[j]}, height, color);
    }

    // The renderer goes on the holder itself, and is added even when nothing was painted.
    void Show(Transform& holder, bool castsShadow) {
        auto& renderer = holder.GetObject().AddComponent<MeshRenderer>();
        renderer.SetMesh(m_Mesh);
        renderer.SetCastsShadow(castsShadow);
    }

private:
    void Add(Primitive shape, const Rect& area, float bottom, float height, Color color) {
        const Vec2 center = area.Center() * m_CellSize, size = area.Size() * m_CellSize;
        // The scale is applied to the shape before the move, so the position isn't stretched. With
        // a cell size of 2, the cell at (3, 4) is centred on x 7, z 9 and is 2 wide.
        const Mat4 place = glm::translate(Mat4(1), {center.x, bottom + height / 2, center.y});
        m_Mesh->Add(*Mesh::Of(shape), glm::scale(place, {size.x, height, size.y}), color);
    }

    float m_CellSize;
    std::shared_ptr<Mesh> m_Mesh = std::make_shared<Mesh>();
};

Rect Cell(int x, int y, float margin = 0) {
    return {x + margin, y + margin, 1 - 2 * margin, 1 - 2 * margin};
}

void PaintCell(Painter& painter, const BuildLayer& layer, const BoolMap& cells, int x, int y) {
    const Color tint = layer.Tint;
    // Neighbouring cells differ in this, which gives the chequered look.
    const bool isOdd = (x + y) % 2;
    switch (layer.What) {
    case BuildLayer::Kind::Floor: painter.Flat(Cell(x, y), 0, isOdd ? Darker(tint, 0.055f) : tint); break;
    case BuildLayer::Kind::Wall:
        // The two blocks overlap in height so that no gap shows between them: at height 0.9 the
        // narrower base ends at 0.63 and the cap starts at 0.495.
        painter.Block(Primitive::Box, Cell(x, y, 0.04f), 0, layer.Height * 0.7f, Darker(tint, 0.18f));
        painter.Block(Primitive::RoundedBox, Cell(x, y), layer.Height * 0.55f, layer.Height,
                      Lighter(tint, isOdd ? 0.1f : 0));
        break;
    case BuildLayer::Kind::Edge:
        painter.Block(Primitive::Box, Cell(x, y), 0, layer.Height, tint);
        // Raised by 0.01, because two surfaces at the same height would flicker.
        painter.Inlay(cells, x, y, 0.16f, layer.Height + 0.01f, Lighter(tint, isOdd ? 0.22f : 0.17f));
        break;
    case BuildLayer::Kind::Water:
        // Three sheets, each 0.01 above the last: pale over the whole cell, then two darker ones
        // that draw back only from cells without water. What they leave uncovered is the shore.
        painter.Flat(Cell(x, y), 0.01f, Lighter(tint, 0.62f));
        painter.Inlay(cells, x, y, 0.07f, 0.02f, Lighter(tint, 0.25f));
        painter.Inlay(cells, x, y, 0.22f, 0.03f, tint);
        break;
    case BuildLayer::Kind::Barrier:
    case BuildLayer::Kind::Object: break;
    }
}

struct Solidity {
    int Layer;
    float Bottom, Top;
    std::string_view Tag;
};

// Heights here are those of the colliders and may differ from what is seen: a wall 0.9 high blocks
// up to 1.5, one 3 high up to 3. The default case serves barriers, since object layers never get
// this far. Water and barriers have an empty tag.
Solidity SolidityOf(const BuildLayer& layer) {
    switch (layer.What) {
    case BuildLayer::Kind::Floor: return {Layers::Floor, -1, 0, TerrainTag};
    case BuildLayer::Kind::Wall: return {Layers::Wall, 0, std::max(layer.Height, LeastWallHeight), TerrainTag};
    case BuildLayer::Kind::Edge: return {Layers::Edge, 0, ImpassableHeight, TerrainTag};
    case BuildLayer::Kind::Water: return {Layers::Water, 0, 1};
    default: return {Layers::VWall, 0, ImpassableHeight};
    }
}

void AddColliders(const BoolMap& cells, float cellSize, const Solidity& solidity, Transform& holder) {
    for (const CellRect& rect : cells.Rectangles()) {
        const Vec3 size(rect.Width * cellSize, solidity.Top - solidity.Bottom, rect.Height * cellSize);
        SceneObject& object = SceneObject::Create("Collider", &holder);
        object.SetLayer(solidity.Layer);
        object.SetTag(solidity.Tag);
        // The position is the box's centre, hence the lower corner plus half the size. For the
        // rectangle {2, 0, 3, 1}, a cell size of 2 and solidity from 0 to 1.5, the size is (6,
        // 1.5, 2) and the centre (7, 0.75, 1).
        object.GetTransform().SetLocalPosition(Vec3(rect.X * cellSize, solidity.Bottom, rect.Y * cellSize) +
                                               size / 2.0f);
        object.AddComponent<BoxCollider>().SetSize(size);
    }
}

void PlaceObjects(const BoolMap& cells, float cellSize, const BuildLayer& layer, Transform& holder) {
    // Switched off meanwhile, so that the objects' creation hooks find them named and placed.
    holder.GetObject().SetActive(false);
    cells.ForEachSet([&](int x, int y) {
        SceneObject& object = layer.Source ? layer.Source->Instantiate(&holder) : SceneObject::Create("", &holder);
        // The layer's name replaces the one that came with the template.
        object.SetName(layer.Name);
        object.GetTransform().SetLocalPosition(Vec3(x + 0.5f, 0, y + 0.5f) * cellSize);
        object.GetTransform().SetLocalEulerAngles({0, layer.Yaw, 0});
    });
    // The holder ends up active, whatever it was before.
    holder.GetObject().SetActive(true);
}

} // namespace

// `at` throws `std::out_of_range` when the layer's blueprint index isn't in the map's list.
void BuildObjects(const TileMapAsset& map, const BuildLayer& layer, Transform& holder) {
    const BoolMap& cells = map.MapBlueprintLayers.at(layer.Blueprint).Map;
    if (layer.What == BuildLayer::Kind::Object)
        return PlaceObjects(cells, map.CellSize, layer, holder);

    AddColliders(cells, map.CellSize, SolidityOf(layer), holder);
    if (layer.What == BuildLayer::Kind::Barrier)
        return;
    Painter painter(map.CellSize);
    cells.ForEachSet([&](int x, int y) { PaintCell(painter, layer, cells, x, y); });
    // Floors and water read from a map's text have height 0, and so cast no shadow.
    painter.Show(holder, layer.Height > 0);
}

void BuildPreview(const TileMapAsset& map, std::size_t blueprint, Transform& holder) {
    constexpr Color Palette[] = {{0.9f, 0.3f, 0.3f}, {0.3f, 0.5f, 0.9f}, {0.95f, 0.85f, 0.3f},
                                 {0.7f, 0.4f, 0.9f}, {0.3f, 0.8f, 0.8f}, {1, 0.6f, 0.2f},
                                 {1, 1, 1}};
    // Each layer has its own ninth of a cell, so that all of a cell's layers show.
    const Vec2 ninth = Vec2(blueprint % 3, blueprint / 3 % 3) * 0.3f + 0.07f;
    Painter painter(map.CellSize);
    map.MapBlueprintLayers.at(blueprint).Map.ForEachSet([&](int x, int y) {
        painter.Flat({x + ninth.x, y + ninth.y, 0.26f, 0.26f}, LeastWallHeight,
                     Palette[blueprint % std::size(Palette)]);
    });
    painter.Show(holder, false);
}

} // namespace Engine
