/*
 * Turns the layers of a map asset into scene objects under one stretched root, and keeps a list of
 * what was made for which map and layer, so that it can be found and destroyed again. A blueprint
 * run clears its old previews and may make new ones. A build run first sweeps out what no longer
 * counts and then fills the gaps that this leaves. Both end by raising their event.
 */
#include "engine/tilemap/TileMapGenerator.h"

#include "engine/core/Describe.h"
#include "engine/tilemap/LayerBuilder.h"

namespace Engine {

void TileMapGenerator::Describe(TypeBuilder<TileMapGenerator>& type) {
    type.Base<Component>()
        .Field("Asset", &TileMapGenerator::m_Asset)
        .Field("BuildOnAwake", &TileMapGenerator::m_BuildOnAwake);
}

void TileMapGenerator::OnAwake() {
    if (!m_BuildOnAwake)
        return;
    RunBlueprintLayers();
    RunBuildLayers();
}

std::shared_ptr<TileMapAsset> TileMapGenerator::RequireAsset() const {
    if (!m_Asset)
        throw std::logic_error(ToString() + " has no map");
    return m_Asset;
}

template <class Predicate>
void TileMapGenerator::DestroyIf(Predicate predicate) {
    // One at a time, because the hooks of what is destroyed may come back here.
    for (auto made = m_Made.begin(); (made = std::ranges::find_if(m_Made, predicate)) != m_Made.end();) {
        SceneObject* holder = made->Holder.Get();
        // The entry goes before its object does, since a hook that changes the list would leave
        // this iterator dangling. For the same reason the search begins anew each time.
        m_Made.erase(made);
        if (holder)
            holder->DestroyNow();
    }
}

void TileMapGenerator::DestroyLayerObjects(int layerId) {
    DestroyIf([&](const Made& made) { return made.LayerId == layerId; });
}

Transform& TileMapGenerator::MakeHolder(const std::shared_ptr<TileMapAsset>& map, int layerId, std::string name) {
    SceneObject& holder = SceneObject::Create(std::move(name), &WorldRoot());
    // Sharing the map keeps its address from being used again, so comparing pointers can't mistake
    // a later map for this one.
    m_Made.push_back({map, layerId, &holder});
    return holder.GetTransform();
}

void TileMapGenerator::RunBlueprintLayers(bool preview) {
    // The copy keeps the map alive when a hook or a listener calls `SetAsset` during the run.
    const std::shared_ptr<TileMapAsset> map = RequireAsset();
    for (std::size_t i = 0; i < map->MapBlueprintLayers.size(); ++i) {
        const BlueprintLayer& layer = map->MapBlueprintLayers[i];
        DestroyIf([&](const Made& made) { return made.Map == map && made.LayerId == layer.Id; });
        if (preview)
            BuildPreview(*map, i, MakeHolder(map, layer.Id, "Preview_" + layer.Name));
    }
    BlueprintComplete(*this);
}

void TileMapGenerator::RunBuildLayers(bool forceFullRebuild) {
    const std::shared_ptr<TileMapAsset> map = RequireAsset();
    // An entry whose holder was destroyed elsewhere goes too, so that its layer counts as missing.
    // Previews of this map stay even when forced, as long as their id is no build layer's.
    DestroyIf([&](const Made& made) {
        const bool isBuildLayer = std::ranges::count(map->MapBuildLayers, made.LayerId, &BuildLayer::Id) > 0;
        return made.Map != map || !made.Holder || (forceFullRebuild && isBuildLayer);
    });
    // The sweep left only entries of this map, so the id is enough here. When layers 1, 2 and 3
    // were built and the holder of 2 is gone, an unforced run builds only 2.
    for (const BuildLayer& layer : map->MapBuildLayers)
        if (std::ranges::count(m_Made, layer.Id, &Made::LayerId) == 0)
            BuildObjects(*map, layer,
                         MakeHolder(map, layer.Id, "Layer_" + map->MapBlueprintLayers[layer.Blueprint].Name));
    BuildComplete(*this);
}

bool TileMapGenerator::IsBuilt() const {
    // A map without build layers counts as built.
    return m_Asset && std::ranges::all_of(m_Asset->MapBuildLayers, [&](const BuildLayer& layer) {
               return std::ranges::any_of(m_Made, [&](const Made& made) {
                   return made.Map == m_Asset && made.LayerId == layer.Id && made.Holder;
               });
           });
}

const BoolMap& TileMapGenerator::LayerMap(std::string_view name) const {
    if (m_Asset)
        for (const BlueprintLayer& layer : m_Asset->MapBlueprintLayers)
            if (layer.Name == name)
                return layer.Map;
    const int width = m_Asset ? m_Asset->MapWidth : 0, height = m_Asset ? m_Asset->MapHeight : 0;
    // Without an asset the size is 0 by 0. The same object is returned for each unknown name, so
    // callers share it.
    if (m_EmptyLayer.Width() != width || m_EmptyLayer.Height() != height)
        m_EmptyLayer = BoolMap(width, height);
    return m_EmptyLayer;
}

Transform& TileMapGenerator::WorldRoot() {
    // Made at first use, and again when the handle has become empty.
    if (!m_WorldRoot) {
        m_WorldRoot = &SceneObject::Create("TileWorld", &GetTransform()).GetTransform();
        // A child at local z 10 thus lies 12.3 deep as seen from the generator.
        m_WorldRoot->SetLocalScale({1, 1, DepthStretch});
    }
    return *m_WorldRoot;
}

} // namespace Engine
