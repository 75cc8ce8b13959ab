#pragma once

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/tilemap/TileMapAsset.h"

namespace Engine {

/// Makes the scene objects of a map. Stored fields: "Asset", and "BuildOnAwake" to run both kinds of layer by itself.
class TileMapGenerator : public Component {
public:
    static void Describe(TypeBuilder<TileMapGenerator>& type);

    /// How much deeper than wide a cell is in the world.
    static constexpr float DepthStretch = 1.23f;

    /// Null for none. What was built of the map before stays until the next build.
    void SetAsset(std::shared_ptr<TileMapAsset> asset) { m_Asset = std::move(asset); }
    const std::shared_ptr<TileMapAsset>& GetAsset() const { return m_Asset; }

    /// The layers' maps were worked out when the asset was read, so this only raises `BlueprintComplete`. With
    /// `preview` it first shows each layer as marks of its own colour above the map. Throws without an asset.
    void RunBlueprintLayers(bool preview = false);
    /// Removes what is left of another map, builds, and raises `BuildComplete`, all inside the call. Unless forced,
    /// layers of this map that still stand are kept. Throws without an asset.
    void RunBuildLayers(bool forceFullRebuild = true);
    /// Whether it has a map, and every build layer of that stands.
    bool IsBuilt() const;
    Event<TileMapGenerator&> BlueprintComplete;
    Event<TileMapGenerator&> BuildComplete;

    /// Of the map's size, with no cell set for an unknown name. Valid until the asset changes.
    const BoolMap& LayerMap(std::string_view name) const;
    /// The object that everything built lies under, stretched along z, so that its children are placed as if cells were
    /// square. It outlives rebuilds, and so do other objects put under it.
    Transform& WorldRoot();
    /// Destroys the objects of that build or blueprint layer at once.
    void DestroyLayerObjects(int layerId);

protected:
    void OnAwake() override;

private:
    /// The object that holds all that was made of one layer.
    struct Made {
        std::shared_ptr<TileMapAsset> Map;
        int LayerId;
        Handle<SceneObject> Holder;
    };

    std::shared_ptr<TileMapAsset> RequireAsset() const;
    Transform& MakeHolder(const std::shared_ptr<TileMapAsset>& map, int layerId, std::string name);
    template <class Predicate>
    void DestroyIf(Predicate predicate);

    std::shared_ptr<TileMapAsset> m_Asset;
    bool m_BuildOnAwake = false;
    Handle<Transform> m_WorldRoot;
    std::vector<Made> m_Made;
    mutable BoolMap m_EmptyLayer;
};

} // namespace Engine
