#include "engine/render/Display.h"

#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/render/gl/Painter.h"
#include "engine/window/Window.h"

namespace Engine {

namespace {

/// The display that draws each frame, if any.
Display* presenting = nullptr;

} // namespace

Display::Display(Kind kind, const std::string& title)
    : m_Window(std::make_unique<Window>(title, kind == Kind::Window)),
      m_Painter(std::make_unique<Painter>(kind == Kind::Window)) {
    if (kind != Kind::Window)
        return;
    presenting = this;
    static bool joined = false;
    if (!std::exchange(joined, true))
        Loop::Add(Phase::Draw, [] {
            if (presenting)
                presenting->Present();
        });
}

Display::~Display() {
    if (presenting == this)
        presenting = nullptr;
}

bool Display::HasWindow() {
    return presenting != nullptr;
}

float Display::NextFrame() {
    const float seconds = m_Window->WaitForFrame();
    m_Window->PollEvents();
    return seconds;
}

Picture Display::Capture() {
    m_Painter->Paint();
    return m_Painter->Read();
}

void Display::SavePng(const std::filesystem::path& file) {
    WriteFile(file, Capture().ToPng());
}

void Display::Draw() {
    m_Painter->Paint();
    glFinish();
}

int Display::DrawCalls() const {
    return m_Painter->DrawCalls();
}

void Display::Present() {
    if (m_Window->InBackground())
        return;
    m_Painter->Paint();
    m_Painter->Show(m_Window->Viewport());
    m_Window->Swap();
}

} // namespace Engine
