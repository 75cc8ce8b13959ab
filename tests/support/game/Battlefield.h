#pragma once

#include "engine/core/Math.h"
#include "tests/support/TestContent.h"

#include <functional>
#include <map>

class EnemyEntity;
class HeroEntity;
class SubHeroEntity;

/// The game without server and screens: the real context, modules, scripts and sample content, with rows and assets of
/// one's own laid over it, on an empty field. One for each process. Tests take it as `Arena`.
///
///     AddRow("Buff", "ID=900010 AttriID=3 AttriNum=2|50 Duration=1000 Language=-1");
///     Start();
///     EnemyEntity& enemy = AddEnemy(Middle + Vec3(0, 0, 3));
///     Run(1.5f);
///
/// Own rows and actors take ids from 900000 on, so that they don't meet the sample's.
class Battlefield {
public:
    /// The stage that is played, of type Normal: levels 0 and 1 are normal ones on a map of 13 by 17 cells from (5, 5),
    /// with a rim and no exit.
    static constexpr int StageId = 900000;
    /// Actors without skills or chance: 1,000 health, 100 attack, a shot a second, 4 units a second, capsules of radius
    /// 0.39 (the enemy's: 0.5). The enemy stands still, and is despawned when dead. Their templates "prefab_TestTank"
    /// and "prefab_Monster_900002" have all anchors, and "FirePoint" 0.5 up and ahead.
    static constexpr int HeroId = 900001, EnemyId = 900002, AllyId = 900003;
    static constexpr Engine::Vec3 Middle{11.5f, 0, 16};

    Battlefield();
    ~Battlefield();

    // Before `Start`:
    /// `cells` are "Column=value", apart by blanks. The first names the row: where there is one already, the given
    /// cells change and the others stay.
    void AddRow(const std::string& table, std::string_view cells);
    /// Rows for one more actor like `HeroId` or `EnemyId`, changed by `cells` of the table Actor. An enemy runs `tree`.
    void AddHeroRows(int actorId, std::string_view cells = {});
    void AddEnemyRows(int actorId, std::string_view cells = {}, std::string_view tree = "asset_TestStand");
    /// A file of the bundle "test", like "Shot.prefab". It replaces one of that name in the sample.
    void AddAsset(const std::string& fileName, std::string text);

    /// Up to where the home screen would open. For those who enter a battle by its signal.
    void StartWithoutField();
    /// Also builds and scans the field; the battle state is `Fighting`. The level is marked as over, so that the last
    /// enemy's death starts nothing: `BattleManager::BeginLevel` undoes that.
    void Start();

    /// With its health bar, and skill levels of 1. The first is the main hero.
    HeroEntity& AddHero(Engine::Vec3 position, int actorId = HeroId);
    EnemyEntity& AddEnemy(Engine::Vec3 position, int actorId = EnemyId);
    SubHeroEntity& AddAlly(Engine::Vec3 position, int actorId = AllyId);
    /// An upright box on the layer "Wall", tagged "Terrain". The graphs aren't scanned again.
    void AddWall(Engine::Vec3 center, Engine::Vec2 size);

    /// Frames of 0.02 s, so that each has one fixed step unless the game is paused or slowed.
    static void Steps(int count = 1);
    static void Run(float seconds);
    /// Steps until `condition` holds; false when it still doesn't after that many seconds.
    static bool RunUntil(const std::function<bool()>& condition, float seconds = 10);

private:
    using Row = std::map<std::string, std::string>;
    struct Table {
        std::string KeyColumn;
        std::vector<Row> Rows;
    };

    Table& TableOf(const std::string& name);

    TestContent m_Content;
    std::map<std::string, Table> m_Tables;
};
