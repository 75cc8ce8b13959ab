#include "engine/platform/StandIn.h"

#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/render/Display.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace Engine {

namespace {

constexpr int CardSortingOrder = 32000;

struct WithThreads : std::vector<StandIn*> {};

} // namespace

StandIn::StandIn() {
    Loop::Add(Phase::Loading, [this] { RunDueAnswers(); });
}

std::vector<std::string> StandIn::Calls() const {
    const std::scoped_lock lock(m_Lock);
    return {m_Calls.begin(), m_Calls.end()};
}

std::vector<std::string> StandIn::TakeCalls() {
    const std::scoped_lock lock(m_Lock);
    // Taken and emptied under one lock, so no call recorded in between is lost.
    const std::deque<std::string> calls = std::exchange(m_Calls, {});
    return {calls.begin(), calls.end()};
}

void StandIn::Record(std::string call) {
    const std::scoped_lock lock(m_Lock);
    if (m_Calls.size() == MaxCalls)
        m_Calls.pop_front();
    m_Calls.push_back(std::move(call));
}

void StandIn::SetFailing(const std::string& operation, bool fails) {
    const std::scoped_lock lock(m_Lock);
    if (fails)
        m_Failing.insert(operation);
    else
        m_Failing.erase(operation);
}

bool StandIn::IsFailing(const std::string& operation) const {
    const std::scoped_lock lock(m_Lock);
    return m_Failing.contains(operation);
}

void StandIn::AnswerLater(Work work, float seconds) {
    // The delay is added now, so a later SetDelay doesn't move this answer. At time 10, a delay of
    // 2 and `seconds` of 0.5 make it due at 12.5.
    m_Waiting.push_back({Time::FrameCount(), Time::RealTime() + m_Delay + seconds, std::move(work)});
}

void StandIn::ShowCard(std::string_view text, bool fillsScreen, Work then) {
    if (!m_AlwaysShowsCards && !Display::HasWindow())
        return then ? then() : void();
    SceneObject& root = RectTransform::Create("StandInCard").GetObject();
    root.KeepAcrossScenes();
    root.AddComponent<Canvas>().SetSortingOrder(CardSortingOrder);
    if (fillsScreen)
        root.AddComponent<CanvasRaycaster>();

    RectTransform& card = RectTransform::Create("Card", &root.GetTransform());
    card.Stretch();
    // Spans 80% of the width and 6% of the height.
    if (!fillsScreen)
        card.SetAnchors({0.1f, 0.08f}, {0.9f, 0.14f});
    card.GetObject().AddComponent<Image>().SetColor({0.09f, 0.11f, 0.16f, 1});
    RectTransform& label = RectTransform::Create("Label", &card);
    label.Stretch();
    label.GetObject().AddComponent<Text>().SetText(text);

    // The handle tells whether the card still exists when its time is up. `then` runs either way.
    const auto takeAway = [shown = Handle<SceneObject>(&root), then = std::move(then)] {
        if (shown)
            shown->Destroy();
        if (then)
            then();
    };
    AnswerLater(takeAway, CardSeconds);
}

void StandIn::RunDueAnswers() {
    // By index, because an answer may ask for more.
    for (std::size_t i = 0; i < m_Waiting.size();) {
        // What was asked for in this very frame waits, even with no delay. Answers that aren't due
        // are stepped over, so a later one with less delay can overtake them.
        if (m_Waiting[i].Frame == Time::FrameCount() || m_Waiting[i].Due > Time::RealTime()) {
            ++i;
            continue;
        }
        // Moved out and erased before it runs, because the answer may add to m_Waiting and so move
        // its elements. The index stays, since the next entry has slid into this place.
        const Work answer = std::move(m_Waiting[i].Answer);
        m_Waiting.erase(m_Waiting.begin() + static_cast<std::ptrdiff_t>(i));
        Log::Guard(answer);
    }
}

void StandIn::AnswerFromOwnThread(Work work) {
    // A delay is waited out on the main thread, so that it doesn't hold up the worker.
    if (m_Delay > 0)
        AnswerLater([this, work = std::move(work)] { HandToOwnThread(work); });
    else
        HandToOwnThread(std::move(work));
}

void StandIn::HandToOwnThread(Work work) {
    const std::scoped_lock lock(m_Lock);
    if (m_IsStopping)
        return;
    // The new thread can't get past the lock in Serve until the first work is queued below. Each
    // start registers StopThreads again, which is harmless: the first run empties the list.
    if (!m_Thread.joinable()) {
        Immortal<WithThreads>().push_back(this);
        std::atexit(StopThreads);
        m_Thread = std::thread(&StandIn::Serve, this);
    }
    m_Queue.push_back(std::move(work));
    m_QueueChanged.notify_all();
}

void StandIn::Serve() {
    std::unique_lock lock(m_Lock);
    for (;;) {
        m_QueueChanged.wait(lock, [this] { return m_IsStopping || !m_Queue.empty(); });
        if (m_IsStopping)
            return;
        // The emptied entry stays at the front while the work runs, so AwaitOwnThread doesn't take
        // the queue for done too early.
        Work work = std::move(m_Queue.front());
        lock.unlock();
        // Handed over as a temporary: what the work has captured is destroyed before the lock is
        // taken again.
        Log::Guard(std::exchange(work, nullptr));
        lock.lock();
        m_Queue.pop_front();
        m_QueueChanged.notify_all();
    }
}

void StandIn::AwaitOwnThread() {
    std::unique_lock lock(m_Lock);
    // Work still held back by a delay isn't in the queue yet and isn't awaited. Called from the
    // worker itself this would never return, as its own work is still at the front.
    m_QueueChanged.wait(lock, [this] { return m_Queue.empty(); });
}

void StandIn::StopThreads() {
    for (StandIn* standIn : std::exchange(Immortal<WithThreads>(), {})) {
        {
            // Under the lock, so that the flag can't change between the worker's check and its
            // wait, which would miss the wake-up. The worker finishes its current work; what is
            // queued behind it is dropped.
            const std::scoped_lock lock(standIn->m_Lock);
            standIn->m_IsStopping = true;
        }
        standIn->m_QueueChanged.notify_all();
        standIn->m_Thread.join();
    }
}

} // namespace Engine
