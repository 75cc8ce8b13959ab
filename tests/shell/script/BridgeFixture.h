/*
 * Starts the script bridge for a test and turns what scripts do into texts that can be compared.
 * Start launches the packed content, initializes the Lua state and then runs the main script.
 * Afterwards Run and Eval execute Lua in that same state, so globals last from one call to the
 * next. Notes from scripts and from signals share one list and so keep their common order.
 */
#pragma once

#include "engine/core/Loop.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptState.h"
#include "framework/commands/CommandChannel.h"
#include "shell/ShellTypes.h"
#include "shell/script/LuaManager.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <gmock/gmock.h>

/// The script bridge over packed content. Add files to `m_Content`, then `Start`. Scripts have `Note(...)`, which adds
/// a line to `m_Notes`.
class BridgeFixture : public testing::Test {
protected:
    // Content must be complete before this call, which launches it. Note is defined between Init,
    // which makes the state ready, and InitStart, so that even the main script can use it.
    void Start(std::string main = "function Main() end") {
        RegisterShellTypes();
        m_Resources = &m_Content.Add("scripts/Main.lua", std::move(main)).Launch();
        m_Lua.Init(Engine::SceneObject::Create("Root"));
        m_Lua.State().SetGlobal("AddNote", Engine::ToValue(Engine::Callback<void(std::string)>(
                                               [this](const std::string& line) { m_Notes.push_back(line); })));
        // select("#", ...) counts nil arguments too, where the length of parts might stop short:
        // Note("a", nil, 2) adds "a nil 2". The tostring is needed because table.concat refuses
        // nil and booleans.
        Run(R"(function Note(...)
            local parts = { ... }
            for i = 1, select("#", ...) do parts[i] = tostring(parts[i]) end
            AddNote(table.concat(parts, " "))
        end)");
        m_Lua.InitStart();
    }

    Engine::Value Run(std::string_view source) { return m_Lua.State().DoString(source); }
    // Lua itself makes the text, so a missing value reads "nil" and a boolean "true" or "false".
    std::string Eval(const std::string& expression) { return Run("return tostring(" + expression + ")").ToString(); }

    using Cases = std::initializer_list<std::pair<const char*, const char*>>;
    void ExpectValues(Cases cases) {
        for (const auto& [expression, value] : cases)
            EXPECT_EQ(Eval(expression), value) << expression;
    }
    void ExpectErrors(std::initializer_list<const char*> sources) {
        for (const char* source : sources)
            EXPECT_THROW(Run(source), Engine::ScriptError) << source;
    }

    /// Notes each post of that signal as `name`, followed by its text if it has one.
    template <class Signal>
    void NoteSignal(std::string name) {
        // The fold starts from the name and puts a space before each text. A signal without
        // arguments leaves the bare name.
        LumoFramework::InjectorFactory::ToSingleton<Signal>()->AddListener(
            [this, name](const auto&... text) { m_Notes.push_back((name + ... + (" " + text))); });
    }
    /// The notes since the last call.
    std::vector<std::string> TakeNotes() { return std::exchange(m_Notes, {}); }

    LogCapture m_Log;
    TestContent m_Content;
    LuaManager& m_Lua = *LumoFramework::InjectorFactory::ToSingleton<LuaManager>();
    // Not owned, and null until Start.
    LumoFramework::ResourcesManager* m_Resources = nullptr;
    std::vector<std::string> m_Notes;
};
