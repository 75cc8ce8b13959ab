#pragma once

/// The names of the string events of binding the account to a platform user, and of the purse.
struct BinderCommandEvent {
    // Posted by the scripts to start a binding.
    static constexpr char LoginFaceook[] = "LoginFaceook";
    static constexpr char LoginGameCenter[] = "LoginGameCenter";
    static constexpr char LoginGooglePlay[] = "LoginGooglePlay";
    /// With the account id.
    static constexpr char LoginSuccess[] = "LoginSuccess";
    static constexpr char LoginFalier[] = "LoginFalier";
    /// The server has reported a new number of ingots.
    static constexpr char MoneyChange[] = "MoneyChange";
};
