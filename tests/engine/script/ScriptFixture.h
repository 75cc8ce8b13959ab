/*
 * Gives each test a fresh Lua state with the core and scene types published and script files read
 * from memory. Tests run source text through it and compare either printed values or parts of
 * error messages.
 */
#pragma once

#include "engine/core/CoreTypes.h"
#include "engine/scene/SceneTypes.h"
#include "engine/script/ScriptState.h"

#include <gmock/gmock.h>

#include <map>

/// A state whose script files are texts in `Files`.
class ScriptFixture : public testing::Test {
protected:
    struct Reader : Engine::ScriptFileReader {
        // A missing file is told apart from an empty one: only the former gives no value.
        std::optional<std::string> ReadFile(std::string_view fileName) override {
            const auto file = Files.find(std::string(fileName));
            return file == Files.end() ? std::nullopt : std::optional(file->second);
        }
        std::map<std::string, std::string> Files;
    };

    // The types are registered before the state publishes them; the state itself exists by now, as
    // members are made before this body runs.
    ScriptFixture() {
        Engine::RegisterCoreTypes();
        Engine::RegisterSceneTypes();
        m_State->PublishClasses();
    }

    Engine::Value Run(std::string_view source) { return m_State->DoString(source); }
    /// The value of an expression, as Lua prints it.
    std::string Eval(const std::string& expression) { return Run("return tostring(" + expression + ")").ToString(); }
    // Returns "no error" on success, so a source that unexpectedly works fails its case with a
    // readable text.
    std::string ErrorOf(std::string_view source) {
        try {
            Run(source);
            return "no error";
        } catch (const Engine::ScriptError& error) {
            return error.what();
        }
    }

    using Cases = std::initializer_list<std::pair<const char*, const char*>>;
    // The cases share one state and run in order, so a later one sees the globals an earlier one
    // left.
    void ExpectValues(Cases cases) {
        for (const auto& [expression, value] : cases)
            EXPECT_EQ(Eval(expression), value) << expression;
    }
    void ExpectErrors(Cases cases) {
        for (const auto& [source, part] : cases)
            EXPECT_THAT(ErrorOf(source), testing::HasSubstr(part)) << source;
    }

    // Declared before the state, whose initializer uses it.
    std::shared_ptr<Reader> m_Reader = std::make_shared<Reader>();
    std::unique_ptr<Engine::ScriptState> m_State = std::make_unique<Engine::ScriptState>(m_Reader);
};
