#pragma once

#include "engine/render/PaintCount.h"
#include "engine/render/plan/FramePlan.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace Engine {

class Painter;
class Window;

/// The thread that holds a window's OpenGL context and does all drawing, so that the game never waits for the picture.
/// One plan can wait while another is drawn; a newer one takes its place. The `Display` owns it.
class PaintThread {
public:
    /// What becomes of a picture.
    enum class Use { Show, Keep, Read };

    /// Throws `std::runtime_error` when OpenGL can't do what the painter needs.
    explicit PaintThread(Window& window);
    ~PaintThread();

    bool IsSoftware() const { return m_IsSoftware; }

    /// Copies the plan, and takes the supplies away. Like `Finish`, it throws what an earlier drawing has thrown.
    void Offer(const FramePlan& plan, Supplies& supplies, Use use);
    /// Waits until all that was offered is done.
    void Finish();

    /// The picture of the last plan for `Use::Read`, once.
    Picture TakePicture();
    PaintCount LastCount() const;
    int PicturesDrawn() const;

private:
    struct Job {
        FramePlan Plan;
        Supplies Needed;
        Use Purpose = Use::Keep;
    };

    void Run();
    void Serve(Painter& painter);
    void ThrowFailure();

    Window& m_Window;
    bool m_IsSoftware = false;

    /// Guards all below.
    mutable std::mutex m_Mutex;
    std::condition_variable m_Changed;
    Job m_Next;
    bool m_HasNext = false;
    /// The thread is starting, or drawing.
    bool m_IsBusy = true;
    bool m_IsEnding = false;
    std::exception_ptr m_Failure;
    Picture m_Read;
    PaintCount m_LastCount;
    int m_PicturesDrawn = 0;

    std::thread m_Thread;
};

} // namespace Engine
