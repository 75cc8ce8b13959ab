/*
 * Gives the battle one place to reach its scene objects, through handles that read as null once
 * the object is gone. Some getters search the scene on demand and keep what they find; others
 * return only what a setter stored, so they are null until the battle has set them. The door does
 * both. `FindMarkers` belongs after a new map is in the scene, since it takes the start point and
 * the door from there.
 */
#include "battle/world/GameNode.h"

#include "battle/entities/HeroEntity.h"
#include "battle/entities/Teleport.h"
#include "battle/world/BattleTopBar.h"
#include "battle/world/Quiltmap.h"
#include "engine/core/Describe.h"
#include "engine/effects/Volume.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "framework/core/InjectorFactory.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/TagConst.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/CameraFollow.h"
#include "presentation/field/VariableJoystick.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// The hero's transform and script are held apart: setting one does not set the other.
Handle<Transform> mainHero;
Handle<HeroEntity> heroEntityScript;
Handle<Quiltmap> qmCreator;
Handle<SceneObject> teleport;
Handle<SceneObject> astar;

/// What `find` answers, asked again only when that is gone. Each closure has a memory of its own.
template <class Find>
auto* Remembered(Find find) {
    // A static of the template's instantiation, and each lambda has a type of its own, so no two
    // getters share it. Plain function pointers of one signature would. A search that fails is not
    // kept, so it runs again at the next call.
    static Handle<std::remove_pointer_t<decltype(find())>> found;
    if (!found)
        found = find();
    return found.Get();
}

// Passes null on, so the result of a failed `Scene::Find` can go straight in.
template <class T>
T* ComponentOf(const SceneObject* object) {
    return object ? object->GetComponent<T>() : nullptr;
}

} // namespace

Transform* GameNode::UI3DRoot() {
    return Remembered([] { return ComponentOf<Transform>(Scene::Find("UI3DRoot")); });
}

Transform* GameNode::EnemyRoot() {
    return Remembered([] { return ComponentOf<Transform>(Scene::Find("EnemyRoot")); });
}

Transform* GameNode::HeroRoot() {
    return Remembered([] { return ComponentOf<Transform>(Scene::Find("HeroRoot")); });
}

Transform* GameNode::NPCRoot() {
    return Remembered([] { return ComponentOf<Transform>(Scene::Find("Npc_layer")); });
}

CameraFollow* GameNode::GetCameraFollow() {
    return Remembered([] {
        // The rig is the main camera's parent, so nothing is found while there is no camera or it
        // has no parent.
        const Transform* rig = MainCamera() ? MainCamera()->GetTransform().Parent() : nullptr;
        return rig ? rig->GetComponent<CameraFollow>() : nullptr;
    });
}

Camera* GameNode::MainCamera() {
    return Remembered([] { return ComponentOf<Camera>(Scene::Find("Main Camera")); });
}

SceneObject* GameNode::BlackCamera() {
    return Remembered([] {
        const Transform* child = MainCamera() ? MainCamera()->GetTransform().Find("Main Camera Black") : nullptr;
        return child ? &child->GetObject() : nullptr;
    });
}

Camera* GameNode::UICamera() {
    return Remembered([] { return ComponentOf<Camera>(Scene::Find("UIRoot/UICamera")); });
}

Transform* GameNode::GetUILoadingDialog() {
    return Remembered([] {
        return UIManager::UIRoot ? UIManager::UIRoot->GetTransform().FindDescendant("UI_Loading_Dialog") : nullptr;
    });
}

Volume* GameNode::BossDieVolume() {
    return Remembered([] { return ComponentOf<Volume>(Scene::Find("BossDieVolume")); });
}

VariableJoystick* GameNode::JoyStick() {
    // Found by tag, unlike the others, so the object's name doesn't matter.
    return Remembered([] { return ComponentOf<VariableJoystick>(Scene::FindWithTag(TagConst::JoyStick)); });
}

Transform* GameNode::MainHero() {
    return mainHero.Get();
}

void GameNode::SetMainHero(Transform* hero) {
    mainHero = hero;
}

HeroEntity* GameNode::HeroEntityScript() {
    return heroEntityScript.Get();
}

void GameNode::SetHeroEntityScript(HeroEntity* hero) {
    heroEntityScript = hero;
}

Quiltmap* GameNode::QmCreator() {
    return qmCreator.Get();
}

void GameNode::SetQmCreator(Quiltmap* builder) {
    qmCreator = builder;
}

SceneObject* GameNode::GetTeleport() {
    // Not `Remembered`, because `SetTeleport` has to write to the same handle. Setting null
    // therefore only makes the next call search again.
    if (!teleport)
        teleport = Scene::Find("DoorAni");
    return teleport.Get();
}

void GameNode::SetTeleport(SceneObject* door) {
    teleport = door;
}

void GameNode::FindMarkers() {
    if (const SceneObject* start = Scene::Find("Player_BornPostion"))
        PlayerBronPos = &start->GetTransform();
    // Searched for even if a door is already held, which may be the last map's. A map without a
    // door leaves this null, whereas a missing start marker leaves the former `PlayerBronPos`.
    teleport = Scene::Find("DoorAni");
    if (teleport)
        teleport->GetOrAddComponent<Teleport>();
}

SceneObject* GameNode::Astar() {
    return astar.Get();
}

void GameNode::SetAstar(SceneObject* scanner) {
    astar = scanner;
}

void GameNode::EnsureAstar() {
    if (astar)
        return;
    // Loads synchronously, so the scanner is there on return. If the load fails, `astar` stays
    // null and a later call tries again.
    if (const auto source = InjectorFactory::Get<ResourcesManager>().LoadAssetSync<Template>(ViewConst::prefab_AStar))
        astar = &source->Instantiate(Vec3(), Quat());
}

void GameNode::Describe(TypeBuilder<GameNode>& type) {
    using Self = GameNode;
    // A getter alone makes a property that can only be read; a pair makes it writable too. The
    // last two are variables without methods, so lambdas read and write their handles.
    type.StaticProperty("UI3DRoot", &Self::UI3DRoot)
        .StaticProperty("EnemyRoot", &Self::EnemyRoot)
        .StaticProperty("HeroRoot", &Self::HeroRoot)
        .StaticProperty("NPCRoot", &Self::NPCRoot)
        .StaticProperty("MainCamera", &Self::MainCamera)
        .StaticProperty("BlackCamera", &Self::BlackCamera)
        .StaticProperty("UICamera", &Self::UICamera)
        .StaticProperty("BossDieVolume", &Self::BossDieVolume)
        .StaticProperty("JoyStick", &Self::JoyStick)
        .StaticProperty("CameraFollow", &Self::GetCameraFollow)
        .StaticProperty("UILoadingDialog", &Self::GetUILoadingDialog)
        .StaticProperty("Teleport", &Self::GetTeleport, &Self::SetTeleport)
        .StaticProperty("MainHero", &Self::MainHero, &Self::SetMainHero)
        .StaticProperty("HeroEntityScript", &Self::HeroEntityScript, &Self::SetHeroEntityScript)
        .StaticProperty("QmCreator", &Self::QmCreator, &Self::SetQmCreator)
        .StaticProperty("Astar", &Self::Astar, &Self::SetAstar)
        .StaticProperty(
            "PlayerBronPos", [] { return Self::PlayerBronPos; },
            [](decltype(Self::PlayerBronPos) value) { Self::PlayerBronPos = value; })
        .StaticProperty(
            "GameTop", [] { return Self::GameTop; }, [](decltype(Self::GameTop) value) { Self::GameTop = value; });
}
