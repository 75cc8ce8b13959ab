/*
 * Base of the skill tests: it writes time line rows, starts time lines on an entity and counts
 * fixed steps. Rows get rising ids, and `cells` stands last in the row so that a repeated column
 * overrides the default.
 */
#pragma once

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "combat/skills/SkillTimeLineSystem.h"
#include "combat/skills/SkillTimingLine.h"
#include "framework/commands/CommandChannel.h"
#include "tests/support/game/Arena.h"

#include <fmt/format.h>

class SkillArena : public Arena {
protected:
    using Kind = SkillTimeLineTriggerType;

    /// A sure step at the time 0 that lasts a second, unless `cells` say otherwise.
    void AddStep(int timeLine, Kind kind, int num, std::string_view cells = {}) {
        AddRow("SkillTimeLine", fmt::format("ID={} SkillTimeLineID={} Type={} Num={} Rate=1000 Duration=1000 {}",
                                            ++m_LastStep, timeLine, static_cast<int>(kind), num, cells));
    }

    static void Trigger(Entity& caster, int timeLine, Entity* target = nullptr) {
        caster.GetSkillTimeLineSystem()->TriggerTimeLine(timeLine, caster.AttributeData, target);
    }

    static const EntityManager::Entities& Group(EntityType type) {
        return LumoFramework::InjectorFactory::Get<EntityManager>().GetEntityGroup(type);
    }

    // The condition is checked before each step, so one that already holds gives 0. One that never
    // holds gives 1000 without a failure, and a condition that acts, such as a cast, runs once per
    // step.
    static int StepsUntil(const std::function<bool()>& condition) {
        int steps = 0;
        for (; steps < 1000 && !condition(); ++steps)
            Steps();
        return steps;
    }

private:
    int m_LastStep = 900000;
};
