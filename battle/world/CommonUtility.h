#pragma once

#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "framework/util/OrderedMap.h"

#include <string_view>

class Entity;
struct AttributeBaseData;
struct DamageResult;

/// Small functions that the battle, the combat rules and the scripts share.
class CommonUtility {
public:
    static void Describe(Engine::TypeBuilder<CommonUtility>& type);

    /// Whether a saved chapter run can be resumed. When it can't, the run is cleared.
    static bool HasArchive();

    // These two are defined in combat/damage. `attacker` may be null; its attributes are always those given.
    /// The way in for every hit: computes it, multiplies it, and applies it to the victim's health.
    static void PerformDamage(Entity* attacker, const AttributeBaseData& attributeBaseData, Entity& victim,
                              int damageId, float hittedAngle, bool fromBuff = false, int multiple = 1);
    static DamageResult CalculationsDamageResult(Entity* attacker, const AttributeBaseData& attributeBaseData,
                                                 Entity& victim, int damageId, bool fromBuff);

    /// Height counts too.
    static float GetDistance(const Entity& fromEntity, const Entity& toEntity);
    /// Degrees clockwise from +y, in [0, 360), cut to two decimals.
    static float GetAngle(float x, float y);
    static float GetAngle(Engine::Vec2 dir) { return GetAngle(dir.x, dir.y); }
    /// On the ground: clockwise from +z.
    static float GetAngle(Engine::Vec3 dir) { return GetAngle(dir.x, dir.z); }
    /// Cut towards zero, to two decimals and to one.
    static float GetFloat2(float f);
    static float GetFloat1(float f);
    /// Drops the smaller of x and z, and normalises.
    static Engine::Vec3 ConvertTo4Direction(Engine::Vec3 direction);
    /// An arc that is `height` above the straight way at t = 0.5. Outside 0 to 1 it sinks below that end.
    static Engine::Vec3 Parabola(Engine::Vec3 start, Engine::Vec3 end, float height, float t);
    /// `min` wins when the bounds cross.
    static constexpr std::int64_t Clamp(std::int64_t value, std::int64_t min, std::int64_t max) {
        return value < min ? min : value > max ? max : value;
    }

    /// "1.5,2"; zero for any other form.
    static Engine::Vec2 GetVec2ByString(std::string_view text);
    /// "1&2&3"; zero for any other form.
    static Engine::Vec3 GetVec3ByString(std::string_view text);
    /// Items like "101&5"; others are skipped. Of two with one id the later counts.
    static LumoFramework::OrderedMap<int, std::int64_t> GetDictionaryByString(const std::vector<std::string>& items);

    /// Whether the main camera's picture holds the point, however far or behind it is.
    static bool InCameraRange(Engine::Vec3 p);
    static bool IsIphoneX();

    /// The nearest walkable point; `position` itself while there is no graph.
    static Engine::Vec3 GetNearestPostion(Engine::Vec3 position);
    /// The centre of a free cell of `Quiltmap::GetRoundEmptyCells`, made walkable with `canMove`; `position` when there
    /// is none. Without a map: any point from `min` to `max` units away.
    static Engine::Vec3 GetRandomRoundEmptyCell(Engine::Vec3 position, int min, int max, bool canMove, bool containPos);
    static Engine::Vec3 GetRandomRoundEmptyCell(Engine::Vec3 position, int min, int max, bool canMove, float radius,
                                                bool containPos);

    /// True with the chance `target`, from 0 to 1.
    static bool RandomJudge(float target) { return Engine::Random::Range(0.0f, 1.0f) <= target; }
    template <class List>
    static List& Shuffle(List& list) {
        for (int i = static_cast<int>(std::size(list)) - 1; i >= 1; --i)
            std::swap(list[i], list[Engine::Random::Range(0, i + 1)]);
        return list;
    }
};
