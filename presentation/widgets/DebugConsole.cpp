/*
 * Puts itself in front of the current log sink, passes each message on and keeps a coloured copy.
 * Take only queues lines under the lock; OnLateFrame joins them into one text, at most once a
 * frame and only after a change.
 */
#include "presentation/widgets/DebugConsole.h"

#include "engine/core/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"

#include <fmt/format.h>

using namespace Engine;

void DebugConsole::Describe(TypeBuilder<DebugConsole>& type) {
    type.Base<Component>().Field("Lines", &DebugConsole::Lines).Method("StartConsole", &DebugConsole::StartConsole);
}

void DebugConsole::StartConsole() {
    // A filled m_Next also marks the console as started, so a second call can't make it its own
    // next sink.
    if (m_Next || !Lines)
        return;
    Lines->GetObject().SetActive(true);
    m_Next = Log::SetSink({}); // first, since another thread may log as soon as the new sink stands
    Log::SetSink(std::bind_front(&DebugConsole::Take, this));
}

void DebugConsole::OnDestroy() {
    if (m_Next)
        Log::SetSink(*m_Next);
}

void DebugConsole::Take(LogLevel level, std::string_view text, const Object* context) {
    *m_Next ? (*m_Next)(level, text, context) : Log::Print(level, text, context);
    const std::scoped_lock lock(m_Lock);
    constexpr const char* Colors[] = {"FFFFFF", "FFD95A", "FF7A6B", "FF7A6B"};
    m_Lines.push_back(
        fmt::format("<color=#{0}>{1}</color>", Colors[static_cast<int>(level)], text.substr(0, text.find('\n'))));
    if (m_Lines.size() > MaxLines)
        m_Lines.pop_front();
    m_HasChanged = true;
}

void DebugConsole::OnLateFrame(float) {
    std::unique_lock lock(m_Lock);
    if (!std::exchange(m_HasChanged, false) || !Lines)
        return;
    const std::string text = fmt::format("{0}", fmt::join(m_Lines, "\n"));
    // Released before SetText: if that logged, Take would lock the same non-recursive mutex again
    // on this thread.
    lock.unlock();
    Lines->SetText(text);
}
