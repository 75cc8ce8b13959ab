/*
 * Runs all OpenGL work on a thread of its own, fed through a single waiting slot. `Offer` fills
 * the slot under the mutex, and `Serve` swaps it into a local job and draws that unlocked, so
 * callers can go on offering meanwhile. One condition variable carries every change of state,
 * which is why each waiter tests its own predicate. What the thread throws is kept and thrown
 * again in the caller's next `Offer` or `Finish`.
 */
#include "engine/render/PaintThread.h"

#include "engine/core/Assert.h"
#include "engine/render/gl/Painter.h"
#include "engine/window/Window.h"

#include <algorithm>

namespace Engine {

// The thread starts last, when the members it uses are ready. `m_IsBusy` begins true, so `Finish`
// waits for the first pass of `Serve` or a failed start; `m_IsSoftware` is set by then and needs
// no lock.
PaintThread::PaintThread(Window& window) : m_Window(window), m_Thread(&PaintThread::Run, this) {
    try {
        Finish();
    } catch (...) {
        m_Thread.join();
        throw;
    }
}

PaintThread::~PaintThread() {
    {
        const std::lock_guard lock(m_Mutex);
        m_IsEnding = true;
    }
    m_Changed.notify_all();
    m_Thread.join();
}

void PaintThread::Offer(const FramePlan& plan, Supplies& supplies, Use use) {
    TARN_ASSERT(!plan.Views.empty());
    const std::lock_guard lock(m_Mutex);
    m_Next.Plan = plan;
    // Appended, not replaced: a plan that is passed over undrawn still leaves its supplies for the
    // next one.
    std::ranges::move(supplies.Items, std::back_inserter(m_Next.Needed.Items));
    supplies.Items.clear();
    m_Next.Purpose = use;
    m_HasNext = true;
    m_Changed.notify_all();
    ThrowFailure();
}

void PaintThread::Finish() {
    std::unique_lock lock(m_Mutex);
    m_Changed.wait(lock, [&] { return !m_HasNext && !m_IsBusy; });
    ThrowFailure();
}

Picture PaintThread::TakePicture() {
    const std::lock_guard lock(m_Mutex);
    return std::exchange(m_Read, {});
}

PaintCount PaintThread::LastCount() const {
    const std::lock_guard lock(m_Mutex);
    return m_LastCount;
}

int PaintThread::PicturesDrawn() const {
    const std::lock_guard lock(m_Mutex);
    return m_PicturesDrawn;
}

void PaintThread::ThrowFailure() {
    if (m_Failure)
        std::rethrow_exception(std::exchange(m_Failure, nullptr));
}

void PaintThread::Run() {
    try {
        m_Window.TakeContext();
        Painter painter;
        m_IsSoftware = Gl::IsSoftware();
        Serve(painter);
    } catch (...) {
        const std::lock_guard lock(m_Mutex);
        m_Failure = std::current_exception();
        m_IsBusy = false;
        m_Changed.notify_all();
    }
    // The painter has been destroyed by now, at the end of the `try` block, while the context was
    // still held.
    m_Window.ReleaseContext();
}

void PaintThread::Serve(Painter& painter) {
    Job job;
    for (std::unique_lock lock(m_Mutex);;) {
        m_IsBusy = false;
        m_Changed.notify_all();
        m_Changed.wait(lock, [&] { return m_HasNext || m_IsEnding; });
        // Tested before the waiting job, so a plan not yet begun is dropped at the end.
        if (m_IsEnding)
            return;
        job.Needed.Items.clear();
        std::swap(job, m_Next);
        m_HasNext = false;
        m_IsBusy = true;

        lock.unlock();
        try {
            painter.Take(job.Needed);
            const PaintCount count = painter.Paint(job.Plan);
            Picture picture = job.Purpose == Use::Read ? painter.Read() : Picture();
            if (job.Purpose == Use::Show) {
                painter.Show(job.Plan.Viewport);
                m_Window.Swap();
            }
            // A driver that queued pictures would show old ones, where we would rather pass them over.
            glFinish();
            lock.lock();
            // Any drawing not meant for `Use::Read` puts an empty picture here.
            m_Read = std::move(picture);
            m_LastCount = count;
            ++m_PicturesDrawn;
        } catch (...) {
            lock.lock();
            m_Failure = std::current_exception();
        }
    }
}

} // namespace Engine
