/*
 * Resumes waiting coroutines once a frame and builds delayed calls on top of them. `Waiting` owns
 * the suspended routines, each with a life handle to its owner. `StartRoutine` and `CallLater`
 * share its list, told apart by `NeedsActiveOwner`.
 */
#include "engine/scene/Routine.h"

#include "engine/core/Assert.h"
#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

namespace {

class Waiting {
public:
    struct Entry {
        /// Reads as none once the routine is over.
        LifeHandle<Component> Owner;
        Routine Body;
        /// The frame in which it began to wait.
        std::int64_t Since;
        bool NeedsActiveOwner;
    };

    Waiting() { Loop::Add(Phase::Routines, {this, &Waiting::Run}); }

    void Start(Component& owner, Routine routine, bool needsActiveOwner) {
        // Runs at once, and is stored only if it still waits. Begun in frame 10, it is skipped by
        // `Run` in that frame and goes on in frame 11.
        if (routine.Resume(&owner))
            m_Entries.push_back({&owner, std::move(routine), Time::FrameCount(), needsActiveOwner});
    }

    // Only clears the owner and leaves the erasing to `Run`. A routine may stop itself, and its
    // frame must not be destroyed while it runs.
    void Stop(const Component& owner, bool needsActiveOwner) {
        for (Entry& entry : m_Entries)
            if (entry.NeedsActiveOwner == needsActiveOwner && entry.Owner.Get() == &owner)
                entry.Owner = {};
    }

private:
    void Run() {
        for (std::size_t i = 0; i < m_Entries.size(); ++i) { // by index: a routine may start others
            const Component* owner = m_Entries[i].Owner.Get();
            if (!owner || m_Entries[i].Since == Time::FrameCount())
                continue;
            const bool mayRun = !m_Entries[i].NeedsActiveOwner || owner->GetObject().ActiveInHierarchy();
            // An inactive owner ends the routine for good rather than pausing it.
            if (!mayRun || !m_Entries[i].Body.Resume(owner))
                m_Entries[i].Owner = {};
        }
        std::erase_if(m_Entries, [](const Entry& entry) { return !entry.Owner; });
    }

    std::vector<Entry> m_Entries;
};

// Waits at least one frame, even for 0 seconds. With 0.25 seconds and frames of 0.1, the rest
// falls to 0.15, 0.05 and -0.05, so the call comes in the third frame. The bare `target` holds
// because `Run` resumes this only while the owner's handle still reads.
Routine CallAfter(Object* target, const MethodInfo* method, float seconds) {
    do {
        co_await NextFrame{};
        seconds -= Time::DeltaTime();
    } while (seconds > 0);
    method->Call(target, {});
}

} // namespace

bool Routine::Resume(const Object* context) {
    TARN_ASSERT(m_Frame && !m_Frame.done(), context);
    const Frame frame = m_Frame; // this object may move while the routine runs
    return Log::Guard([frame] { frame.resume(); }, context) && !frame.done();
}

void StartRoutine(Component& owner, Routine routine) {
    Immortal<Waiting>().Start(owner, std::move(routine), true);
}

void StopRoutines(const Component& owner) {
    Immortal<Waiting>().Stop(owner, /*needsActiveOwner=*/true);
}

void CancelLaterCalls(const Component& target) {
    Immortal<Waiting>().Stop(target, /*needsActiveOwner=*/false);
}

void CallLater(Component& target, std::string_view method, float seconds) {
    // Looked up now, so that a wrong name throws at the caller and not in a later frame.
    const MethodInfo* found = target.GetType().FindMethod(method);
    if (!found)
        throw BadCast(target.ToString() + " has no method \"" + std::string(method) + '"');
    Immortal<Waiting>().Start(target, CallAfter(&target, found, seconds), false);
}

} // namespace Engine
