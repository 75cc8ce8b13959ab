// The same seed and input give the same battle. The test records a chapter, and has new processes play the recording.
// TARN_SEEDS=7 takes another seed and chapter; TARN_REPLAYER=build/debug/bin/test_app has that build play it.

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "combat/bullets/SkillBulletBaseView.h"
#include "combat/damage/EntityHealth.h"
#include "combat/patterns/ZorBullet.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Display.h"
#include "engine/scene/Scene.h"
#include "engine/window/Input.h"
#include "framework/core/InjectorFactory.h"
#include "tests/app/LockstepGame.h"
#include "tests/app/SecondProcess.h"
#include "tests/support/TempFolder.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <fstream>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int FramesPerSecond = 60;
/// Without a graphics card a picture costs as much as some seconds of the battle.
constexpr int FramesPerPicture = 173;

/// Of the exact bits of numbers, in their order.
class Digest {
public:
    template <class... Numbers>
    void Add(const Numbers&... numbers) {
        (m_Bytes.append(reinterpret_cast<const char*>(&numbers), sizeof numbers), ...);
    }
    std::size_t Value() const { return std::hash<std::string>()(m_Bytes); }

private:
    std::string m_Bytes;
};

template <class Bullet>
std::size_t DigestOfAll() {
    std::vector<Bullet*> bullets;
    for (const Transform* root : Scene::Roots())
        if (root->GetObject().ActiveSelf())
            root->GetObject().GetComponentsInChildren(bullets);
    Digest digest;
    for (const Bullet* bullet : bullets)
        digest.Add(bullet->GetTransform().Position());
    return digest.Value();
}

/// In parts, so that a failure tells where to look.
std::string State() {
    Digest places, figures;
    for (const Entity* entity : InjectorFactory::Get<EntityManager>().GetAllEntity()) {
        places.Add(entity->GetTransform().Position(), entity->GetTransform().Rotation());
        figures.Add(entity->EntityId, entity->GetEntityHealth()->CurHP(), entity->CurEnergy);
    }
    const BattleManager& battle = Battle();
    return fmt::format("level {0}, coins {1}, experience {2}/{3}, chance {4}, places {5:x}, health and energy {6:x}, "
                       "bullets {7:x}, patterns {8:x}",
                       battle.CurrentLevel(), battle.CurGold(), battle.ExpLevel(), battle.CurExperience(),
                       Random::Range(0, 1'000'000), places.Value(), figures.Value(), DigestOfAll<SkillBulletBaseView>(),
                       DigestOfAll<ZorBullet>());
}

/// A recording has a line for each frame: the pointer's place, whether it is down, and once a second the state.
class Replay : public LockstepGame, public testing::WithParamInterface<int> {
protected:
    void Record(const std::filesystem::path& file) {
        EnterChapter();
        m_Recording.open(file);
        Loop::Add(Phase::Draw, [this] {
            m_Recording << fmt::format("{0} {1} {2:d} {3}\n", Input::MousePosition().x, Input::MousePosition().y,
                                       Input::IsHeld(MouseButton::Left), EndFrame());
        });
        DriveToTheOutcome(/*hurry=*/false);
        m_Recording.close();
    }

    void Play(const std::filesystem::path& file, bool draws) {
        std::optional<Display> display;
        if (draws)
            display.emplace(Display::Kind::OffScreen);
        EnterChapter();
        std::ifstream recording(file);
        Vec2 pointer;
        bool isDown = false;
        for (std::string state; recording >> pointer.x >> pointer.y >> isDown && getline(recording.ignore(), state);) {
            Input::FeedMouseMove(pointer);
            if (isDown != Input::IsHeld(MouseButton::Left))
                Input::FeedMouseButton(MouseButton::Left, isDown);
            Loop::Advance();
            if (display && m_Frames % FramesPerPicture == 0)
                display->Draw();
            ASSERT_EQ(EndFrame(), state) << "Second " << m_Frames / FramesPerSecond << " is the first that differs";
        }
        EXPECT_TRUE(Battle().IsBattleOver());
    }

private:
    void EnterChapter() {
        StartInLockstep(GetParam());
        RunUntil(IsAtHome, "the home screen");
        StartStage(std::array{10101, 10102, 10201}[GetParam() % 3]);
    }

    /// The state, when a second is full. The tanks are then mended, so that they see the chapter's end.
    std::string EndFrame() {
        if (++m_Frames % FramesPerSecond != 0)
            return {};
        const std::string state = State();
        for (const Entity* hero : InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero))
            if (!hero->Dead)
                hero->GetEntityHealth()->SetCurHP(hero->GetEntityHealth()->FullHP());
        return state;
    }

    std::ofstream m_Recording;
    int m_Frames = 0;
};

TEST_P(Replay, ARecordedChapterPlaysTheSameInOtherProcessesDrawnOrNot) {
    if (const char* recording = std::getenv("TARN_RECORDING"))
        return Play(recording, /*draws=*/std::getenv("TARN_DRAWS"));

    const TempFolder folder;
    const std::string file = folder.Path() / "recording";
    Record(file);
    const char* program = std::getenv("TARN_REPLAYER") ? std::getenv("TARN_REPLAYER") : "/proc/self/exe";
    EXPECT_EQ(RunThisTestAgain({"TARN_RECORDING=" + file}, program), 0) << "without drawing";
    EXPECT_EQ(RunThisTestAgain({"TARN_RECORDING=" + file, "TARN_DRAWS=1"}, program), 0) << "with drawing";
}

INSTANTIATE_TEST_SUITE_P(Seed, Replay, Seeds(1, 1), testing::PrintToStringParamName());

} // namespace
