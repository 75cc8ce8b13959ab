/*
 * Gives HUD tests a running arena together with helpers that open a panel, read its elements by
 * path and damage an entity. Open stores the panel in m_Panel and the path helpers search from
 * there, so they need an earlier Open and refer to the panel opened last.
 */
#pragma once

#include "battle/entities/EnemyEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameLogic.h"
#include "combat/damage/EntityHealth.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/UIProbe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/UIManager.h"
#include "presentation/field/Elements.h"
#include "tests/support/game/Arena.h"

/// An arena with one panel of the HUD, and a kind of boss.
class Hud : public Arena {
protected:
    static constexpr int BossId = 900010;

    Hud() { AddEnemyRows(BossId, "ActorType=4 BaseAttri=1&7000|2&100"); }

    template <class Panel>
    Panel& Open(std::string_view name, Engine::ValueList data = {}) {
        using namespace LumoFramework;
        UIManager::ShowUI(name, UIOpenType::Stack, {}, std::move(data));
        // The panel need not exist right after ShowUI, so frames run until the manager can return
        // it.
        RunUntil([&] { return UIManager::GetUI(name); });
        m_Panel = UIManager::GetUI(name);
        // Being a cast to a reference, this throws std::bad_cast if the panel has another type.
        return dynamic_cast<Panel&>(*m_Panel);
    }
    /// A panel that shows nothing, in place of one of the scripts'.
    void AddBlankPanel(const std::string& name) {
        AddAsset(name + ".prefab", R"({"components": {"RectTransform": {}, "UIBase": {"Layer": "Dialog"}}})");
    }

    template <class T = Engine::Transform>
    T& Part(std::string_view path) {
        return *RequireElement<T>(m_Panel->GetTransform(), path);
    }
    // An active element below an inactive parent counts as hidden.
    bool IsShown(std::string_view path) { return Part(path).GetObject().ActiveInHierarchy(); }
    const std::string& TextOf(std::string_view path) { return Part<Engine::Text>(path).GetText(); }

    static void Hit(Entity& victim, std::int64_t damage) {
        DamageResult hit(damage);
        victim.GetEntityHealth()->ApplyDamage(nullptr, hit, 0);
    }

    // Turns false once the panel is destroyed, which lets a test check that it has closed.
    Engine::Handle<LumoFramework::UIBase> m_Panel;
};
