/*
 * Bridges a command and the asynchronous resource module. `Request` stores payload and
 * continuation in a pooled object whose `OnLoaded` later joins them with the asset, while
 * `FailLater` queues a failure for the loading phase of a later frame.
 */
#include "framework/mvc/PendingLoad.h"

#include "engine/core/Immortal.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "framework/core/InjectorFactory.h"
#include "framework/core/RefPool.h"
#include "framework/resources/ResourcesManager.h"

#include <deque>

namespace LumoFramework {

using namespace Engine;

namespace {

class FailedLoads {
public:
    FailedLoads() { Loop::Add(Phase::Loading, {this, &FailedLoads::Report}); }

    void Add(const Payload& data, PendingLoad::Continuation then) {
        m_Waiting.push_back({Time::FrameCount(), data, then});
    }

private:
    struct Failure {
        std::int64_t Frame;
        Payload Data;
        PendingLoad::Continuation Then;
    };

    void Report() {
        // Only failures from earlier frames are due: one added in frame 10 is told in frame 11.
        // Entries are added in frame order, so looking at the front is enough, and one that a
        // continuation adds meanwhile carries the current frame and ends the loop.
        while (!m_Waiting.empty() && m_Waiting.front().Frame < Time::FrameCount()) {
            const Failure failure = m_Waiting.front();
            m_Waiting.pop_front();
            LoggerHelper::Guard([&] { failure.Then(failure.Data, nullptr); });
        }
    }

    std::deque<Failure> m_Waiting;
};

} // namespace

bool PendingLoad::Request(std::string_view viewName, const Type& type, bool resident, const Payload& data,
                          Continuation then) {
    auto& resources = InjectorFactory::Get<ResourcesManager>();
    if (!resources.GetBundleName(viewName))
        return false;
    const auto load = RefPool::Acquire<PendingLoad>();
    load->m_Data = data;
    load->m_Then = then;
    resources.LoadAssetAsync(viewName, type, resident, {load.get(), &PendingLoad::OnLoaded});
    return true;
}

void PendingLoad::FailLater(const Payload& data, Continuation then) {
    Immortal<FailedLoads>().Add(data, then);
}

void PendingLoad::OnLoaded(std::shared_ptr<Asset> asset) {
    // Both are copied out before the release, because afterwards this object may be cleared or
    // serve a new request, even one that `then` itself makes.
    const Payload data = m_Data;
    const Continuation then = m_Then;
    RefPool::Release(this);
    then(data, asset);
}

} // namespace LumoFramework
