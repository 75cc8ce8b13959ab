/*
 * Describes the battle's world classes to the engine, so that scripts reach their statics and
 * content can fill in a `Quiltmap`. `RegisterWorldTypes` is the way in: it passes the classes to
 * `Register` and gives the enums' values their names. The `Describe` methods chain calls on a
 * `TypeBuilder`, mostly through the macros below, which make the script's name out of the C++
 * identifier. Renaming such a member therefore renames it for scripts as well.
 */
#include "battle/world/WorldTypes.h"

#include "battle/entities/HeroEntity.h"
#include "battle/world/BattleTopBar.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/LayerManager.h"
#include "battle/world/QMChapterData.h"
#include "battle/world/Quiltmap.h"
#include "combat/damage/DamageResult.h"
#include "engine/core/Describe.h"
#include "engine/effects/Volume.h"
#include "engine/render/Camera.h"
#include "presentation/field/CameraFollow.h"
#include "presentation/field/VariableJoystick.h"

using namespace Engine;

// Scripts know each member of `Self` by its own name.
#define FUNCTION(name) Static(#name, &Self::name)
// Passes the member's value, not a way to read it later, so it suits only what stays the same
// while the game runs.
#define CONSTANT(name) Constant(#name, Self::name)
// Gives a getter and no setter.
#define READ_ONLY(name) StaticProperty(#name, &Self::name)
// Needs a setter called `Set` plus the name: `ACCESSORS(MainHero)` pairs `MainHero` with
// `SetMainHero`.
#define ACCESSORS(name) StaticProperty(#name, &Self::name, &Self::Set##name)
// Reads and writes the static variable itself at the time of access. A script that assigns
// `bPause` thus changes that variable alone and doesn't go through `SetPause`.
#define VARIABLE(name)                                                                                                 \
    StaticProperty(                                                                                                    \
        #name, [] { return Self::name; }, [](decltype(Self::name) value) { Self::name = value; })
// `LAYER(Wall)` stands for `WallLayerName`, `WallLayerId` and `WallLayerMask`, and a layer that
// lacks one of them doesn't compile. The leading dot comes from the place of use.
#define LAYER(name) CONSTANT(name##LayerName).CONSTANT(name##LayerId).CONSTANT(name##LayerMask)

void GameLogic::Describe(TypeBuilder<GameLogic>& type) {
    using Self = GameLogic;
    // The macros spell the class as `Self`, so a `Describe` that uses them needs the alias first.
    type.CONSTANT(Hight_Fix)
        .CONSTANT(k_DesignWidth)
        .CONSTANT(k_DesignHeight)
        .VARIABLE(k_Width)
        .VARIABLE(k_Height)
        .VARIABLE(bPause)
        .VARIABLE(TimeScale)
        .VARIABLE(BattleState)
        .VARIABLE(GameState)
        .VARIABLE(isOpenDoor)
        .VARIABLE(IsInIslandUI)
        .READ_ONLY(Paused)
        .READ_ONLY(Width)
        .READ_ONLY(Height)
        .READ_ONLY(CanAttackHero)
        .FUNCTION(SetPause)
        .FUNCTION(CameraShake)
        .FUNCTION(PlaySlowMotion)
        .FUNCTION(SetResolutionSize)
        .FUNCTION(ConvertScreenResolution)
        .FUNCTION(ConvertScreenResolutionX)
        .FUNCTION(SetDesignResolutionSize)
        .FUNCTION(ScaleZ)
        .FUNCTION(InCameraRange)
        .FUNCTION(SetChangeSceneAni);
}

void GameNode::Describe(TypeBuilder<GameNode>& type) {
    using Self = GameNode;
    // `CameraFollow`, `UILoadingDialog` and `Teleport` are written out because their getters begin
    // with `Get`, which the macros would make part of the script's name.
    type.READ_ONLY(UI3DRoot)
        .READ_ONLY(EnemyRoot)
        .READ_ONLY(HeroRoot)
        .READ_ONLY(NPCRoot)
        .READ_ONLY(MainCamera)
        .READ_ONLY(BlackCamera)
        .READ_ONLY(UICamera)
        .READ_ONLY(BossDieVolume)
        .READ_ONLY(JoyStick)
        .StaticProperty("CameraFollow", &Self::GetCameraFollow)
        .StaticProperty("UILoadingDialog", &Self::GetUILoadingDialog)
        .StaticProperty("Teleport", &Self::GetTeleport, &Self::SetTeleport)
        .ACCESSORS(MainHero)
        .ACCESSORS(HeroEntityScript)
        .ACCESSORS(QmCreator)
        .ACCESSORS(Astar)
        .VARIABLE(PlayerBronPos)
        .VARIABLE(GameTop);
}

void LayerManager::Describe(TypeBuilder<LayerManager>& type) {
    using Self = LayerManager;
    type.LAYER(Default)
        .LAYER(Wall)
        .LAYER(VWall)
        .LAYER(Edge)
        .LAYER(Entity)
        .LAYER(Bullet)
        .LAYER(Water)
        .LAYER(Floor)
        .LAYER(UI)
        .LAYER(Scene)
        .CONSTANT(BulletHitNoWallMask)
        .CONSTANT(BulletHitNoEdgeMask)
        .CONSTANT(BulletHitNoWallNoEdgeMask)
        .CONSTANT(BulletHitMask)
        .CONSTANT(MapBulletCollisionMask)
        .CONSTANT(MoveGroundMask)
        .CONSTANT(MoveNoWaterGroundMask)
        .CONSTANT(MoveNoWallNoWaterGroundMask)
        .CONSTANT(MoveContainEntityGroundMask)
        .FUNCTION(ChangeObjectLayer)
        .FUNCTION(ChangeObjectContainChildrenLayer)
        .FUNCTION(ChangeObjectTag);
}

void CommonUtility::Describe(TypeBuilder<CommonUtility>& type) {
    using Self = CommonUtility;
    // An overloaded function needs a cast to pick one signature, as its bare address is ambiguous.
    // Overloads share one script name, so their order here matters.
    type.FUNCTION(HasArchive)
        .FUNCTION(PerformDamage)
        .FUNCTION(CalculationsDamageResult)
        .FUNCTION(GetDistance)
        .FUNCTION(GetFloat2)
        .FUNCTION(GetFloat1)
        .FUNCTION(ConvertTo4Direction)
        .FUNCTION(Parabola)
        .FUNCTION(Clamp)
        .FUNCTION(GetVec2ByString)
        .FUNCTION(GetVec3ByString)
        .FUNCTION(GetDictionaryByString)
        .FUNCTION(InCameraRange)
        .FUNCTION(IsIphoneX)
        .FUNCTION(GetNearestPostion)
        .FUNCTION(RandomJudge)
        .Static("GetAngle", static_cast<float (*)(float, float)>(&Self::GetAngle))
        // Before the flat one, which would take a vector of three too.
        .Static("GetAngle", static_cast<float (*)(Vec3)>(&Self::GetAngle))
        .Static("GetAngle", static_cast<float (*)(Vec2)>(&Self::GetAngle))
        .Static("GetRandomRoundEmptyCell",
                static_cast<Vec3 (*)(Vec3, int, int, bool, bool)>(&Self::GetRandomRoundEmptyCell))
        .Static("GetRandomRoundEmptyCell",
                static_cast<Vec3 (*)(Vec3, int, int, bool, float, bool)>(&Self::GetRandomRoundEmptyCell))
        .Static("Shuffle", [](ValueList list) { return Self::Shuffle(list); });
}

void Quiltmap::Describe(TypeBuilder<Quiltmap>& type) {
    // Has a name of its own, with a prefix that the C++ class lacks. Only the fields that choose
    // the level's placements are described; `m_Surveyed` and `m_Ring` are worked out from the map
    // and those, so content has no business with them.
    type.Name("QMC.Quiltmap")
        .Base<TileMapGenerator>()
        .Field("chapterData", &Quiltmap::chapterData)
        .Field("curLevel", &Quiltmap::curLevel)
        .Field("curGroup", &Quiltmap::curGroup);
}

void RegisterWorldTypes() {
    Register<GameLogic, GameNode, LayerManager, CommonUtility, Quiltmap, QMChapterData>();
    using EGameState = GameLogic::EGameState;
    // C++ keeps no text for an enum's values, so the names are paired by hand. A new value needs
    // its pair here to be known by name.
    DescribeEnum<EGameState>({{"Main", EGameState::Main},
                              {"Loading", EGameState::Loading},
                              {"Gaming", EGameState::Gaming},
                              {"Pause", EGameState::Pause},
                              {"Exiting", EGameState::Exiting},
                              {"Over", EGameState::Over}});
    // "Over" may occur here and in `EGameState`, since each enum has its own list.
    DescribeEnum<EBattleState>(
        {{"Ready", EBattleState::Ready}, {"Fighting", EBattleState::Fighting}, {"Over", EBattleState::Over}});
    DescribeEnum<CameraShakeType>({{"Crit", CameraShakeType::Crit},
                                   {"LevelUp", CameraShakeType::LevelUp},
                                   {"BossBoom", CameraShakeType::BossBoom},
                                   {"Boom", CameraShakeType::Boom},
                                   {"Boom401", CameraShakeType::Boom401}});
}
