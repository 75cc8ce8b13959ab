// Nothing grows: whatever a long session makes, it also lets go of.

#include "battle/entities/EntityManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/EntitySignals.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "framework/commands/CommandChannel.h"
#include "framework/core/InjectorFactory.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/util/AppConst.h"
#include "shell/script/LuaManager.h"
#include "tests/app/LockstepGame.h"

#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include <malloc.h>

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#endif

using namespace Engine;
using namespace LumoFramework;

namespace {

/// How many there are of each thing; kilobytes for the two memories. What pools and caches hold is "kept".
using Census = std::map<std::string, std::int64_t>;

std::int64_t HeapBytes() {
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
    return static_cast<std::int64_t>(__sanitizer_get_current_allocated_bytes());
#else
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<std::int64_t>(heap.uordblks + heap.hblkhd);
#endif
}

void CountTree(const Transform& transform, const std::string& kind, Census& census) {
    ++census[kind + "objects"];
    census[kind + "components"] += std::ssize(transform.GetObject().Components());
    for (const Transform* child : transform.Children())
        CountTree(*child, kind, census);
}

/// 0 when it is none of those kinds.
template <class... Kinds>
std::int64_t ListenersOf(const Object* signal) {
    const auto count = [](const auto* typed) {
        return typed ? typed->Listener.Count() + typed->OnceListener.Count() : 0;
    };
    return static_cast<std::int64_t>((count(dynamic_cast<const Kinds*>(signal)) + ...));
}

Census TakeCensus() {
    ScriptState& scripts = InjectorFactory::Get<LuaManager>().State();
    scripts.DoString("if jit then jit.flush() end"); // compiled traces have a limit of their own
    scripts.Collect();
    scripts.Collect(); // what the finalizers of the first round let go of
    Census census{{"heap memory", HeapBytes() / 1024}};
    census["script memory"] = ValueAs<int>(scripts.DoString("return math.floor(collectgarbage 'count')"));
    census["timers"] = ValueAs<int>(scripts.DoString("return LuaHelper.GetTimersManager().Count"));
    for (const Transform* root : Scene::Roots()) {
        const std::string& name = root->GetObject().Name();
        CountTree(*root, name == "ObjectPoolManager" || name == "POOL:AUDIO" ? "kept " : "", census);
    }

    for (const InjectorFactory::Entry& singleton : InjectorFactory::Singletons())
        census["signal listeners"] +=
            ListenersOf<Signal<>, Signal<std::string>, Signal<int>, Signal<bool>, Signal<float>, Signal<double>,
                        Signal<int, int>, Signal<int, bool>, Signal<float, float>, Signal<int, float, bool>,
                        Signal<Vec3, Quat>, Signal<Transform*>, Signal<Entity*>, Signal<Entity*, Entity*>,
                        Signal<Entity*, Entity*, DamageResult>, Signal<Entity*, AbilityType>,
                        Signal<Entity*, Ability*>>(singleton.Instance.get());
    EventDispatcher& events = CommandChannel::GetInstance().GetEventDispatcher();
    for (const auto& [name, mapping] : events.GetAllMapping())
        census["event listeners"] += std::ssize(events.GetMapping(name)->value());

    for (const auto& pool : InjectorFactory::Get<ObjectPoolManager>().ObjectPools()) {
        ++census["kept pools"];
        census["kept instances"] += pool->TotalCount();
    }
    // Every sound and spawn adds to its bundle's count of references, and gives nothing back. The counts are only
    // numbers: what must level off is what they hold on to.
    const ResourcesManager& resources = InjectorFactory::Get<ResourcesManager>();
    for (const auto& file : std::filesystem::recursive_directory_iterator(System::DataFolder() / "served"))
        if (const ResourcesInfo* bundle = resources.FindLoaded(file.path().filename().string())) {
            ++census["kept bundles"];
            census["kept assets"] += std::ssize(bundle->AssetList);
        }
    return census;
}

class Growth : public LockstepGame {
protected:
    Growth() {
        StartInLockstep(/*seed=*/1);
        RunUntil(IsAtHome, "the home screen");
    }

    void Count() {
        ASSERT_THAT(m_Log.Errors(), testing::ElementsAre());
        m_Log.Clear();
        const Census census = TakeCensus();
        for (const auto& [thing, count] : census) {
            m_Counts[thing].resize(m_Censuses);
            m_Counts[thing].push_back(count);
        }
        ++m_Censuses;
    }

    /// The first third warms the caches and pools up; the last is to need no more than the second, give or take.
    void ExpectLevel(const std::function<std::int64_t(const std::string& thing, std::int64_t count)>& leeway) {
        for (auto& [thing, counts] : m_Counts) {
            counts.resize(m_Censuses);
            const auto lastThird = counts.end() - m_Censuses / 3;
            const std::int64_t before = *std::max_element(counts.begin(), lastThird);
            EXPECT_LE(*std::max_element(lastThird, counts.end()), before + leeway(thing, before))
                << fmt::format("{0}: {1}", thing, fmt::join(counts, " "));
            if (std::getenv("TARN_FIGURES"))
                fmt::print("{0}: {1}\n", thing, fmt::join(counts, " "));
        }
    }

private:
    std::map<std::string, std::vector<std::int64_t>> m_Counts;
    int m_Censuses = 0;
};

TEST_F(Growth, ThirtyBattlesLeaveNothingBehind) {
    for (int round = 0; round < 3; ++round)
        for (const int stageId : {10101, 20101, 30101, 10102, 40101, 50101, 60101, 10201, 70101, 100101}) {
            const bool loses = stageId == 10101;
            AppConst::DebugMode = AppConst::HeroInvincible = !loses;
            StartStage(stageId);
            if (loses)
                DriveToADefeat();
            else
                DriveToTheOutcome(/*hurry=*/stageId != 100101);
            GoHomeFromTheOutcome();
            for (int frame = 0; frame < 300; ++frame) // for tips and sounds to end
                Loop::Advance();
            Count();
        }
    // What is kept depends on the last skills picked. The stand-ins' lists of calls are still filling.
    ExpectLevel([](const std::string& thing, std::int64_t count) {
        if (thing.ends_with("memory"))
            return thing == "heap memory" ? count / 12 : 20;
        return thing.starts_with("kept") ? 20 + count / 2 : 0;
    });
}

TEST_F(Growth, AnHourOfTheIdleModeLevelsOff) {
    Tap("UIHome/Bar/Idle");
    RunUntil([] { return InjectorFactory::Get<EntityManager>().EntityCount() > 0; }, "the idle mode");
    for (int minute = 1; minute <= 60; ++minute) {
        for (int frame = 0; frame < 600; ++frame)
            Loop::Advance(0.1f);
        if (minute % 2 == 0)
            Count();
    }
    ExpectLevel([](const std::string& thing, std::int64_t count) {
        return thing.ends_with("memory") ? count / 25 : 10 + count / 4;
    });
}

} // namespace
