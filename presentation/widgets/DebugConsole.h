#pragma once

#include "engine/core/Log.h"
#include "engine/scene/Component.h"

#include <deque>
#include <mutex>

namespace Engine {
class Text;
}

/// Shows the last lines of the log over the game. The start-up starts it in debug mode; until then it does nothing.
class DebugConsole : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<DebugConsole>& type);

    void StartConsole();

    /// Shows the log; its object is switched on at the start.
    Engine::Handle<Engine::Text> Lines;

private:
    static constexpr std::size_t MaxLines = 12;

    void OnLateFrame(float) override;
    void OnDestroy() override;
    /// On any thread.
    void Take(Engine::LogLevel level, std::string_view text, const Engine::Object* context);

    /// The sink that it stands before; none until it is started.
    std::optional<Engine::Log::Sink> m_Next;
    /// Guards the two below. Nothing that might log may run under it.
    std::mutex m_Lock;
    std::deque<std::string> m_Lines;
    bool m_HasChanged = false;
};
