/*
 * Plays by looking at the battle's state and answering with pointer input alone. Each Step first
 * deals with a dialog or a pause; otherwise it chooses a goal, finds the first move of a way
 * there, lets the hands bend it to avoid harm, and drags the stick accordingly. The held stick,
 * the kept heading and the last NPC's level live on between steps, so one Driver has to be stepped
 * through the whole battle. The stick is released before a dialog is clicked.
 */
#include "tests/support/game/Driver.h"

#include "battle/entities/BoxEntity.h"
#include "battle/entities/EntityManager.h"
#include "battle/entities/NPCEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/LayerManager.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UIProbe.h"
#include "engine/window/Screen.h"
#include "framework/core/InjectorFactory.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/UIManager.h"
#include "framework/ui/UIStackManager.h"
#include "framework/util/PhysicsUtil.h"
#include "tests/support/game/Dodging.h"
#include "tests/support/game/TryClick.h"

#include <deque>
#include <set>

using namespace Engine;
using namespace LumoFramework;

namespace {

// `way` is the whole displacement, not just a direction: its length limits the cast. The sphere is
// raised off the ground by more than its radius, so that the floor isn't hit.
bool IsFree(Vec3 from, Vec3 way) {
    static std::vector<RaycastHit> hits;
    hits.clear();
    return PhysicsUtil::SphereCastAll(from + Vec3(0, 0.45f, 0), 0.37f, Normalized(way), &hits, glm::length(way),
                                      LayerManager::MoveGroundMask) == 0;
}

/// The first move of the shortest way to where it comes nearest to `goal`.
Vec3 FirstMove(Vec3 from, Vec3 goal) {
    struct Place {
        glm::ivec2 Cell;
        Vec3 FirstMove;
    };
    constexpr float Pace = 0.5f;
    if (IsFree(from, goal - from))
        return goal - from;
    // A breadth-first search over a grid of half units, with the start at cell (0, 0); cell (2, 1)
    // lies at `from` + (1, 0, 0.5). Cells come in order of their steps, so the first to reach a
    // place does so by a shortest way.
    std::deque<Place> open{{{0, 0}, Vec3(0)}};
    std::set<std::pair<int, int>> seen{{0, 0}};
    // Should no cell come nearer, it heads straight for the goal.
    Vec3 best = goal - from;
    // It stops within one pace of the goal, when no cell is left, or at 5,000 cells, which bounds
    // the casts when the goal can't be reached.
    for (float nearest = glm::length(best); !open.empty() && nearest > Pace && seen.size() < 5000; open.pop_front()) {
        const Place place = open.front();
        const Vec3 position = from + Pace * Vec3(place.Cell.x, 0, place.Cell.y);
        // The small tolerance keeps a later, longer way from winning by a rounding error.
        if (const float distance = glm::distance(position, goal); distance < nearest - 0.01f) {
            nearest = distance;
            best = place.FirstMove;
        }
        for (const glm::ivec2& step : {glm::ivec2(0, 1), {1, 0}, {-1, 0}, {0, -1}}) {
            const glm::ivec2 cell = place.Cell + step;
            const Vec3 move = Pace * Vec3(step.x, 0, step.y);
            // A cell is marked as seen only once a free move leads into it, so one that is blocked
            // from one side can still be entered from another. The lookup comes first because it
            // spares a cast.
            if (!seen.contains({cell.x, cell.y}) && IsFree(position, move) && seen.emplace(cell.x, cell.y).second)
                open.push_back({cell, place.FirstMove == Vec3(0) ? move : place.FirstMove});
        }
    }
    return best;
}

bool HasEnemies() {
    return InjectorFactory::Get<EntityManager>().GetSelfGroupCount(EntityType::Enemy) > 0;
}

/// A rune or a skill box that lies on the field, or null.
const Entity* FindPickup() {
    if (const auto& runes = InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Rune); !runes.empty())
        return runes.front();
    // A finished box may still be in the scene, so its flag decides.
    const auto* box = GameNode::EnemyRoot()->GetObject().GetComponentInChildren<BoxEntity>();
    return box && !box->isFinsh ? box : nullptr;
}

const UIBase* TopDialog() {
    const UIStackManager::Stack& dialogs = UIManager::StackMgr().ListDialog();
    return dialogs.empty() ? nullptr : dialogs.back().Get();
}

struct Hand {
    /// How long it keeps a heading.
    float HeadingSeconds;
    /// The share of its decisions in which it doesn't look at what comes.
    float Blindness;
};

Hand HandOf(Driver::Style style) {
    switch (style) {
    case Driver::Style::WeakHand: return {.HeadingSeconds = 0.6f, .Blindness = 0.4f};
    case Driver::Style::GoodHand: return {.HeadingSeconds = 0.33f, .Blindness = 0.2f};
    // With no time to keep a heading and no blindness, every call of Dodge looks anew.
    default: return {.HeadingSeconds = 0, .Blindness = 0};
    }
}

} // namespace

void Driver::Step() {
    const Transform* hero = GameNode::MainHero();
    if (AnswerDialog() || !hero) {
        // Dialogs come before all else, and without a hero there is nothing to steer.
        LetGo();
    } else if (m_Style != Style::Straight && !UPlayerPrefs::GetBool(PrefsConst::Auto_Skill) && !m_Holds &&
               TryClick("UIGameSkill/Auto")) {
        return;
    } else if (++m_Steps % 20 == 0) {
        // It takes a new hold now and then, since a press from before the joystick was shown steers nothing.
        return LetGo();
    } else {
        const Vec3 from = hero->Position();
        const Vec3 goal = Goal(from);
        // Caught on a corner, it tries another way each time.
        const bool isCaught = m_Holds && glm::distance(from, std::exchange(m_LastPosition, from)) < 0.05f;
        // Turning by 137 degrees for each step spreads the tries widely: steps 1, 2 and 3 give
        // 137, 274 and 51 degrees.
        const Vec3 wish = goal == from ? Vec3(0)
                          : isCaught   ? AngleAxis(137.0f * static_cast<float>(m_Steps), AxisUp) * AxisForward
                                       : FirstMove(from, goal);
        Steer(IsHand() && HasEnemies() ? Dodge(wish) : wish);
    }
    // Several frames for each decision let the input take effect before the next look at the
    // field.
    for (int frame = 0; frame < 4; ++frame)
        Loop::Advance();
}

Vec3 Driver::Dodge(Vec3 wish) {
    const Hand hand = HandOf(m_Style);
    // Until the time is up the old heading stands, even if `wish` has changed; that is what makes
    // a hand slow to react.
    if (Time::GameTime() >= m_HeadingEnds) {
        m_HeadingEnds = Time::GameTime() + hand.HeadingSeconds;
        m_Heading = Random::Decoration::Range(0.0f, 1.0f) < hand.Blindness ? wish : SafestHeading(wish);
    }
    return m_Heading;
}

bool Driver::AnswerDialog() {
    if (!GameLogic::Paused() && !TopDialog())
        return false;
    LetGo();
    // A level-up may open over an NPC's panel.
    if (TryClick(fmt::format("UIInGameRandomSkillDialog/Window/Card{0}",
                             m_Style == Style::Straight ? 1 : m_Picks % 3 + 1))) {
        ++m_Picks;
        return true;
    }
    if (Scene::Find("Window/Speech") || Scene::Find("Window/Wheel")) { // an NPC; the stall stays open after a sale
        // Noting the level keeps Goal from driving back to the same NPC once its panel is closed.
        m_LevelOfLastNpc = Battle().CurrentLevel();
        // All the buttons are tried in this order, whichever panel is open, so a card is taken
        // before the window is closed.
        for (const char* button : {"Cards/Card1", "Window/Close", "Window/Spin", "Window/Ok"})
            TryClick(button);
        return true;
    }
    if (TryClick("Card1"))
        return true;
    if (UIManager::GetUI("prefab_UIInGameGuide") && TryClick("UIGameSkill/Auto"))
        return true;
    if (UIManager::GetUI("prefab_UIInGameGuide") || UIManager::GetUI("prefab_UIInGameUpShootGuide"))
        UIProbe::ClickAt(Screen::Size() * 0.5f);
    else if (const UIBase* stranger = TopDialog())
        TryClick(stranger->GetObject().Name() + "/Window/Close");
    // Even when nothing could be clicked the answer is true, so that Step runs frames and tries
    // again instead of driving under a dialog.
    return true;
}

Vec3 Driver::Goal(Vec3 from) const {
    const EntityManager& entities = InjectorFactory::Get<EntityManager>();
    const auto positionOf = [](const Entity* entity) { return entity->GetTransform().Position(); };
    // The minimum of an empty group is undefined, so the group must have members; the counts are
    // checked before each use.
    const auto nearest = [&](EntityType type) {
        return positionOf(std::ranges::min(entities.GetEntityGroup(type), {}, [&](const Entity* entity) {
            return glm::distance(positionOf(entity), from);
        }));
    };
    const BattleManager& battle = Battle();
    // Hands fetch pickups even while enemies are left, since this comes before the fight.
    if (const Entity* pickup = IsHand() ? FindPickup() : nullptr)
        return positionOf(pickup);
    if (HasEnemies()) {
        const Vec3 enemy = nearest(EntityType::Enemy);
        if (m_Style == Style::Standing)
            return from;
        if (battle.CurrentStageType() == StageType::DungeonJeDiShoots) // it fires straight ahead
            return std::abs(enemy.x - from.x) < 0.3f ? from : Vec3(enemy.x, 0, from.z);
        const float reach = IsHand() ? 8 : 5;
        // It halts only with a clear line. With an enemy 6 units away in plain view a hand stays,
        // while the straight style drives on until it is nearer than 5.
        return glm::distance(enemy, from) < reach && IsFree(from, enemy - from) ? from : enemy;
    }
    if (battle.CurrentStageType() == StageType::DungeonOpenBox && entities.GetSelfGroupCount(EntityType::Trap) > 0)
        return nearest(EntityType::Trap);
    if (const auto* npc = GameNode::EnemyRoot()->GetObject().GetComponentInChildren<NPCEntity>();
        npc && m_LevelOfLastNpc != battle.CurrentLevel())
        return npc->GetTransform().Position();
    const SceneObject* door = GameNode::GetTeleport();
    return door && battle.LevelFinish() ? door->GetTransform().Position() : from;
}

void Driver::Steer(Vec3 direction) {
    if (direction == Vec3(0))
        return LetGo();
    const Vec2 centre = Screen::Size() * Vec2(0.5f, 0.25f);
    // The press happens once, at the stick's centre; later calls only drag, so the direction
    // changes without a new hold.
    if (!std::exchange(m_Holds, true))
        UIProbe::Press(centre);
    const Vec3 unit = Normalized(direction);
    // The ground's x and z become the screen's x and y. The drag is a fifth of the screen's width,
    // 200 pixels on 1,000, however far the goal is.
    UIProbe::MoveTo(centre + Vec2(unit.x, unit.z) * Screen::Size().x * 0.2f);
}

void Driver::LetGo() {
    // Releasing only what is held makes repeated calls harmless.
    if (std::exchange(m_Holds, false))
        UIProbe::LetGo();
}
