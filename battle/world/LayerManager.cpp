#include "battle/world/LayerManager.h"

#include "engine/scene/SceneObject.h"

void LayerManager::ChangeObjectLayer(Engine::SceneObject& target, int layerValue) {
    target.SetLayer(layerValue);
}

void LayerManager::ChangeObjectContainChildrenLayer(Engine::SceneObject& target, int layerValue) {
    target.SetLayerWithDescendants(layerValue);
}

void LayerManager::ChangeObjectTag(Engine::SceneObject& target, std::string_view tag) {
    target.SetTag(tag);
}
