#pragma once

/// The names of the battle's events on `Events()`. Beside each stands its argument, if it has one.
struct BattleCommandEvent {
    /// Text: "Destroy", "Hook", "Normal", "Jump", "PickUp", "Push", "Talk" or "Throw".
    static constexpr char HeroFSMChanged[] = "HeroActionChanged";
    static constexpr char HeroAddSearchEntity[] = "HeroAddSearchEntity";       ///< an entity that heroes may aim at
    static constexpr char HeroRemoveSearchEntity[] = "HeroRemoveSearchEntity"; ///< one that they no longer may
    static constexpr char EnterNewLevel[] = "EnterNewLevel";
    static constexpr char HeroMoveStart[] = "HeroMoveStart"; ///< the hero
    static constexpr char HeroMoveStop[] = "HeroMoveStop";   ///< the hero
    static constexpr char BattleGoldChange[] = "BattleGoldChange";
    static constexpr char RoguelikeSkillCountChange[] = "RoguelikeSkillCountChange"; ///< the skills' owner
    static constexpr char AddEntity[] = "AddEntity";                                 ///< the entity
    static constexpr char RemoveEntity[] = "RemoveEntity";                           ///< the entity
    static constexpr char ClearEnemy[] = "ClearEnemy";
    static constexpr char AddShield[] = "AddShield";         ///< the shield's owner
    static constexpr char RemoveShield[] = "RemoveShield";   ///< the shield's owner
    static constexpr char GetBackBullet[] = "GetBackBullet"; ///< who caught its returning bullet

    // Only scripts raise these.
    static constexpr char BattleFinish[] = "BattleFinish";
    static constexpr char BattleFail[] = "BattleFail";
    static constexpr char EnterPickUp[] = "EnterPickUp";
    static constexpr char ExistPickUp[] = "ExistPickUp";
    static constexpr char PickingUp[] = "PickingUp";
    static constexpr char Throw[] = "Throw";
    static constexpr char StartRoundTime[] = "StartRoundTime";
};
