// Process after process plays on one profile, and each is killed somewhere between the Battle button and the home
// screen. The next must find a run that can be played to its end, or a clean home screen.

#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "battle/world/GameLogic.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "framework/core/InjectorFactory.h"
#include "framework/ui/UIManager.h"
#include "framework/util/AppConst.h"
#include "protocol/Stage.pb.h"
#include "tests/app/LockstepGame.h"
#include "tests/app/SecondProcess.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

#include <csignal>
#include <fstream>
#include <random>
#include <thread>

using namespace Engine;
using namespace LumoFramework;
namespace fs = std::filesystem;

namespace {

// Rounds 0 to 9 end in a kill; round 10 is the last and has to end by itself.
constexpr int KillsPerProfile = 10;
constexpr char ContinueDialog[] = "prefab_UIContinueGame";

// The parent process starts this test again once a round on the same folder, and the child calls
// Live. Notes are files in that folder, since nothing in memory outlasts a kill.
class Killed : public LockstepGame, public testing::WithParamInterface<int> {
protected:
    /// Returns only in the last round.
    void Live(const fs::path& profile, int round) {
        m_Notes = profile;
        // The players' file lies in the profile too, so that it lasts from round to round like the
        // client's own data.
        m_PlayersFile = profile / "players";
        System::SetPersistentFolder(profile);
        // Parameter 2 in round 3 gives the seed 203, so rounds differ from one another but draw
        // the same numbers when repeated.
        m_Chance.seed(GetParam() * 100 + round);
        StartInLockstep(m_Chance());
        // A dialog that is still opening would be missed by the check below, and its run taken for
        // lost.
        RunUntil([] { return UIManager::GetUI("prefab_UIHome") && !UIManager::IsOpening(ContinueDialog); }, "home");
        Loop::Add(Phase::Draw, [this] { TakeNotes(); });

        const bool isLast = round == KillsPerProfile;
        if (UIManager::GetUI(ContinueDialog)) {
            ASSERT_NO_FATAL_FAILURE(CheckOffer());
            // An offered run is itself marked for a kill about one time in four.
            if (!isLast && m_Chance() % 4 == 0)
                ArmTheKiller(/*turns=*/m_Chance() % 4);
            Tap("UIContinueGame/Window/Ok");
            Finish(/*wins=*/true);
        }
        RunUntil(IsAtHome, "a clean home screen");
        ASSERT_FALSE(GameLogic::Paused());
        ASSERT_EQ(InjectorFactory::Get<EntityManager>().EntityCount(), 0);
        ASSERT_EQ(Battle().CurStageReocrd(), nullptr);
        ASSERT_THAT(m_Log.Errors(), testing::ElementsAre());
        if (isLast)
            return;

        const bool wins = m_Chance() % 4 != 0;
        // Rounds 2, 5 and 8 aim at the outcome. The others draw 0 to 13 turns for a win and 0 to 4
        // for a defeat.
        ArmTheKiller(/*turns=*/round % 3 == 2 ? AtTheOutcome : m_Chance() % (wins ? 14 : 5));
        // The loop has no way out of its own: battles follow one another until the kill falls or a
        // helper throws.
        while (true) {
            fs::remove(m_Notes / "reported");
            // Removing stops at the first number without a file, which relies on the levels being
            // noted from 1 without gaps.
            for (int level = 1; fs::remove(NoteOf(level));)
                ++level;
            Tap("UIHome/Battle");
            Finish(wins);
        }
    }

private:
    // Stands for a count that turns are not expected to use up; the outcome itself sets it to 0.
    static constexpr unsigned AtTheOutcome = 1000;

    void CheckOffer() {
        ASSERT_FALSE(fs::exists(m_Notes / "reported")) << "A run whose result was shown is offered again";
        ASSERT_EQ(Battle().CurrentChapter(), Battle().CurStageReocrd()->stageid());
        // The note of a level comes at the end of the frame that begins it.
        ASSERT_TRUE(Battle().CurrentLevel() < 2 || fs::exists(NoteOf(Battle().CurrentLevel() - 1)))
            << "The run never got to level " << Battle().CurrentLevel();
    }

    fs::path NoteOf(int level) const { return m_Notes / fmt::format("level {0}", level); }

    void TakeNotes() {
        if (ShowsOutcome())
            std::ofstream(m_Notes / "reported");
        // The exchange remembers the level at once, so a file is made when the level changes and
        // not in every frame. The file stays empty: that it exists is the note.
        if (const int level = Battle().CurrentLevel(); std::exchange(m_NotedLevel, level) != level)
            std::ofstream{NoteOf(level)};
    }

    void Finish(bool wins) {
        AppConst::DebugMode = AppConst::HeroInvincible = wins;
        if (wins)
            DriveToTheOutcome(/*hurry=*/true);
        else
            DriveToADefeat();
        // Up to 149 frames at the outcome give the kill time to fall there.
        for (auto frames = m_Chance() % 150; frames > 0; --frames)
            Loop::Advance();
        GoHomeFromTheOutcome();
    }

    /// The kill comes from another thread, a little after so many turns of the run: there its files change.
    void ArmTheKiller(unsigned turns) {
        // Only the first call arms. A killer set during an offered run stays in force for the
        // battles after it.
        if (std::exchange(m_IsArmed, true))
            return;
        m_TurnsLeft = turns;
        // A span is drawn, then a frame within it, so short delays come up often. At the outcome
        // the span of 600 is left out, since Finish lingers there for less than 150 frames.
        m_FramesLeft = m_Chance() % std::array{3, 30, 150, 600}[m_Chance() % (turns == AtTheOutcome ? 3 : 4)];
        Loop::Add(Phase::Draw, [this] {
            const std::tuple turn(Battle().CurStageReocrd(), Battle().CurrentLevel(), Battle().LevelFinish());
            // A turn is a change of record, level or finished flag. The exchange stands first so
            // that the latest turn is remembered even when none are left to count.
            if (std::exchange(m_Turn, turn) != turn && m_TurnsLeft > 0)
                --m_TurnsLeft;
            if (ShowsOutcome())
                m_TurnsLeft = 0;
            // Frames count only once the turns are used up. The counter passes 0 once and goes on
            // below it, so at most one thread starts; after an error none does, and the failure
            // can be reported.
            if (m_TurnsLeft > 0 || m_FramesLeft-- != 0 || !m_Log.Errors().empty())
                return;
            // Waiting 0 to 1999 microseconds lets the kill fall in the middle of the main thread's
            // work, not just at the Draw phase. The wait is drawn before the thread starts, so
            // m_Chance stays with one thread.
            std::thread([wait = std::chrono::microseconds(m_Chance() % 2000)] {
                std::this_thread::sleep_for(wait);
                kill(getpid(), SIGKILL);
            }).detach();
        });
    }

    /// Where a process leaves what the next must know of it.
    fs::path m_Notes;
    int m_NotedLevel = 0;
    std::mt19937 m_Chance;
    bool m_IsArmed = false;
    std::tuple<Protocol::StageRecord*, int, bool> m_Turn;
    unsigned m_TurnsLeft = 0;
    int m_FramesLeft = 0;
};

// Without TARN_PROFILE the process is the parent and goes on to the rounds below. A child needs
// TARN_ROUND as well.
TEST_P(Killed, AtAnyMomentOfAChapterTheNextStartIsSound) {
    if (const char* profile = std::getenv("TARN_PROFILE"))
        return Live(profile, std::stoi(std::getenv("TARN_ROUND")));

    const TempFolder folder;
    for (int round = 0; round <= KillsPerProfile; ++round) {
        const int status = RunThisTestAgain({"TARN_PROFILE=" + folder.Path().string(),
                                             "TMPDIR=" + folder.Path().string(), // the killed don't tidy up
                                             "TARN_ROUND=" + std::to_string(round)});
        // A child that ends by itself in an earlier round, as after a failed check, doesn't give
        // SIGKILL and fails the test here.
        ASSERT_EQ(status, round < KillsPerProfile ? SIGKILL : 0) << "in round " << round;
    }
}

INSTANTIATE_TEST_SUITE_P(Profile, Killed, Seeds(1, 5), testing::PrintToStringParamName());

} // namespace
