#pragma once

/// The two moments at which one battle gives way to the next. Both come before the first command of their sequence,
/// which closes the panels and would so wake whatever waits for them.
struct BattleFlow {
    /// A battle or the idle mode is entered, whatever became of the one before.
    static void Enter();
    /// Nothing more happens in the present one: no outcome, timer, birth or step of a sequence.
    static void Leave();
};
