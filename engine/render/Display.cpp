#include "engine/render/Display.h"

#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/render/PaintThread.h"
#include "engine/render/plan/Planner.h"
#include "engine/window/Window.h"

namespace Engine {

namespace {

/// After so many frames without a change or an event, the scene is looked at only in every few: planning a paused
/// battle is most of what it costs. What then starts by itself may be seen that many frames late.
constexpr int FramesUntilRest = 30, FramesBetweenLooks = 4;

/// The display that draws each frame, if any.
Display* presenting = nullptr;

} // namespace

struct Display::Parts {
    Parts(Kind kind, const std::string& title)
        : Frame(title, kind == Kind::Window), Plans(/*frugal=*/kind != Kind::OffScreen && Painting.IsSoftware()) {}

    /// Has the scene drawn for that use, and waits for it.
    void PaintNow(PaintThread::Use use) {
        Painting.Finish(); // or a plan that waits to be shown would be lost
        Plans.Plan(Next);
        Painting.Offer(Next, Plans.Needed(), use);
        Painting.Finish();
    }

    Window Frame;
    PaintThread Painting{Frame};
    Planner Plans;
    FramePlan Next, Shown;
    std::int64_t StillFrames = 0;
};

Display::Display(Kind kind, const std::string& title) : m_Kind(kind), m_Parts(std::make_unique<Parts>(kind, title)) {
    if (kind == Kind::OffScreen)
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
    return presenting && presenting->m_Kind == Kind::Window;
}

float Display::NextFrame() {
    const float seconds = m_Parts->Frame.WaitForFrame();
    if (m_Parts->Frame.PollEvents())
        m_Parts->StillFrames = 0;
    return seconds;
}

Picture Display::Capture() {
    m_Parts->PaintNow(PaintThread::Use::Read);
    return m_Parts->Painting.TakePicture();
}

void Display::SavePng(const std::filesystem::path& file) {
    WriteFile(file, Capture().ToPng());
}

void Display::Draw() {
    m_Parts->PaintNow(PaintThread::Use::Keep);
}

void Display::Finish() {
    m_Parts->Painting.Finish();
}

PaintCount Display::LastCount() const {
    return m_Parts->Painting.LastCount();
}

int Display::PicturesDrawn() const {
    return m_Parts->Painting.PicturesDrawn();
}

void Display::Present() {
    auto& [window, painting, plans, next, shown, stillFrames] = *m_Parts;
    if (window.InBackground() || (++stillFrames > FramesUntilRest && stillFrames % FramesBetweenLooks != 0))
        return;
    plans.Plan(next);
    next.Viewport = window.Viewport();
    // Equal plans may still differ in what the sheet holds.
    if (!window.TakeDamage() && plans.Needed().Items.empty() && next == shown)
        return;
    stillFrames = 0;
    std::swap(next, shown);
    painting.Offer(shown, plans.Needed(), PaintThread::Use::Show);
}

} // namespace Engine
