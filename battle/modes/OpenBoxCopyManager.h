#pragma once

#include "engine/core/Math.h"
#include "framework/core/IModule.h"

#include <optional>
#include <vector>

struct EventData;

/// How far the open-box round is. The three sizes last only while their batch is placed.
enum class RoundStage { unknown, init, byTime, byTimeBigBox, byTimeMiddleBox, byTimeSmallBox, finish };

/// The module of the open-box copy: it times the batches of boxes, draws their points, and sees the win.
class OpenBoxCopyManager : public LumoFramework::IModule {
public:
    /// The mode's row of the `Event` table.
    static constexpr int ConfigID = 4;
    /// The actors of the three sizes.
    static constexpr int SmallBoxId = 6011;
    static constexpr int MiddleBoxId = 6012;
    static constexpr int BigBoxId = 6013;

    /// A box that the level holds.
    struct Placement {
        int id;
        int serialId;
    };

    static void Describe(Engine::TypeBuilder<OpenBoxCopyManager>& type);

    void Execute(float deltaTime) override;

    /// Whether the mode's row is there and whole; the error is logged when it isn't.
    bool CheckConfig();
    // The numbers of that row; 0 for one that it lacks. Intervals are seconds.
    int OneRoundPoints() { return Number(0); }
    int InitBoxNumber() { return Number(1); }
    int MiddleBoxInterval() { return Number(2); }
    int MiddleBoxNumberOneTime() { return Number(3); }
    int SmallBoxInterval() { return Number(4); }
    int SmallBoxNumberOneTime() { return Number(5); }
    int BixBoxInterval() { return Number(6); }
    int BigBoxNumberOneTime() { return Number(7); }

    /// The level's boxes, read at the first call of a round.
    const std::vector<Placement>& GetDatas();
    /// The next boxes of one size that haven't been placed in this round: `number` of them, or what is left.
    std::vector<Placement> TakeBoxes(int boxId, int number);
    /// Draws a point near one of the base cells.
    Engine::Vec3 GetOnePosition();

    void EnterNewRound();
    /// Makes the batch that is nearest in time fall due.
    void GetOneSmallCd();
    void Win();
    void BattleTimeOut();
    void PlayerReturnHome() { ClearData(); }
    void ClearData();

    RoundStage stage = RoundStage::unknown;
    /// Each size counts down to its batch, in seconds; one that stands at 0 has none coming.
    float bigBoxCounter = 0;
    float middleBoxCounter = 0;
    float smallBoxCounter = 0;
    /// Boxes that are asked for and haven't arrived: the field doesn't count as empty meanwhile.
    int boxesUnderWay = 0;

private:
    struct Cell {
        int x, y;
    };
    /// What the base cells are counted from.
    static constexpr Cell bottomLeft{5, 5};

    const EventData* Config();
    int Number(std::size_t index);
    Cell GetOneBasePosition();
    void CountDown(float& counter, float deltaTime, RoundStage batch, int interval);

    const EventData* configData = nullptr;
    std::optional<std::vector<Placement>> m_nodes;
    /// Where each size's walk over the placements goes on.
    std::size_t currentBigNode = 0;
    std::size_t currentMiddleNode = 0;
    std::size_t currentSmallNode = 0;
};
