#pragma once

#include "engine/core/Asset.h"
#include "engine/tilemap/BoolMap.h"

namespace Engine {

class Template;

/// A named set of cells.
struct BlueprintLayer {
    /// Unique among the map's layers of both kinds.
    int Id = 0;
    std::string Name;
    BoolMap Map;
};

/// What is placed on the cells of a blueprint layer.
struct BuildLayer {
    enum class Kind { Floor, Wall, Edge, Water, Barrier, Object };

    int Id = 0;
    Kind What = Kind::Floor;
    /// The blueprint layer's place in its list.
    std::size_t Blueprint = 0;
    Color Tint;
    /// Of what is seen, in world units.
    float Height = 0;
    /// For objects: their name, what they are made from (null for an empty marker), and their turn in degrees.
    std::string Name;
    std::shared_ptr<Template> Source;
    float Yaw = 0;
};

/// A map, stored as text (a file ending in ".tilemap"):
///
///     // A comment takes a whole line.
///     cellSize 1                      optional
///     origin 4 4                      optional: the cell of the drawing's lower left character
///     [legend]                        a character, then the blueprint layers that it belongs to (maybe none)
///     #  Rim
///     .  Pa_Inside
///     P  Pa_Inside Start
///     [build]                         a kind, a blueprint layer, then options
///     floor   Pa_Inside  color=#8CC269
///     edge    Rim
///     object  Start      name=Player_BornPostion
///     [map]                           rows of equal length; north (+y) is up
///     #####
///     #.P.#
///     #####
///
/// | kind    | options             | what it places                                                            |
/// |---------|---------------------|---------------------------------------------------------------------------|
/// | floor   | color               | chequered tiles; colliders under the ground, on "Floor", tagged "Terrain" |
/// | wall    | color, height       | a block on each cell; colliders on "Wall", tagged "Terrain"               |
/// | edge    | color, height       | one unbroken rampart; colliders too high to pass, on "Edge", tagged alike |
/// | water   | color               | a pool with a pale shore; colliders on "Water"                            |
/// | barrier |                     | only colliders too high to pass, on "VWall"                               |
/// | object  | name, template, yaw | an instance of the template, or an empty object, at each cell's centre    |
class TileMapAsset : public Asset {
public:
    static void Describe(TypeBuilder<TileMapAsset>& type);
    /// Throws `ContentError` with line and column.
    static std::shared_ptr<TileMapAsset> Decode(const AssetSource& source);
    /// Checks a map's text in the same way, and answers the view names of the templates that it places.
    static std::vector<std::string> TemplatesOf(std::string_view text);

    /// In cells.
    int MapWidth = 0;
    int MapHeight = 0;
    float CellSize = 1;
    std::vector<BlueprintLayer> MapBlueprintLayers;
    std::vector<BuildLayer> MapBuildLayers;
};

} // namespace Engine
