/*
 * Gathers the names by which game code addresses a model's animator, so that callers share one
 * spelling. The first group holds parameter names, as passed to AnimatorControl's SetTrigger and
 * SetBool; the arrays hold patterns for state names. There is no behaviour here, but each string
 * has to match the model assets exactly, and the compiler can't notice when one doesn't.
 */
#pragma once

/// The names of the animator parameters that the game sets on every model.
struct AnimatorConst {
    // Can also serve as the action for AnimatorControl::GetAnimatorName, which raises the first
    // letter, so that "attack1" becomes "Attack1" within the clip's name.
    static constexpr char Trigger_Attack1[] = "attack1";
    static constexpr char Trigger_Attack2[] = "attack2";
    static constexpr char Trigger_Attack3[] = "attack3";
    static constexpr char Trigger_Attack4[] = "attack4";
    static constexpr char Trigger_Attack5[] = "attack5";
    static constexpr char Trigger_Attack6[] = "attack6";
    static constexpr char Trigger_Attack7[] = "attack7";
    static constexpr char Trigger_Attack8[] = "attack8";
    // The one trigger that AnimatorControl::SetTrigger still passes on for a dead owner.
    static constexpr char Trigger_Die[] = "die";
    static constexpr char Trigger_Born[] = "born";
    static constexpr char Trigger_Idle[] = "idle";
    static constexpr char Trigger_BeHit[] = "hit";
    static constexpr char Bool_Dizzy[] = "dizzy";
    static constexpr char Bool_Move[] = "move";
    // The string has a small "s" in "speed" where the constant has a capital, so don't derive one
    // from the other.
    static constexpr char Float_AttackPreSpeed[] = "attackPrespeed";
    static constexpr char Skill1[] = "skill1";

    // How model assets name their states; "{0}" stands for the model's id. No rule reads these.
    static constexpr const char* EnemyStates[] = {
        "Enemy_{0}_Idle_Ani",    "Enemy_{0}_Run_Ani",      "Enemy_{0}_Attack_Ani", "Enemy_{0}_Attack1_Ani",
        "Enemy_{0}_Attack2_Ani", "Enemy_{0}_Hit_Ani",      "Enemy_{0}_Die_Ani",    "Enemy_{0}_DieQ_Ani",
        "Enemy_{0}_Run_q_Ani",   "Enemy_{0}_Run_l_Ani",    "Enemy_{0}_Qifei_Ani",  "Enemy_{0}_Attack2_H_Ani",
        "Enemy_{0}_IdleFly_Ani", "Enemy_{0}_Attack_h_Ani", "Enemy_{0}_Hit_r_Ani",  "Enemy_{0}_Attack2_Q_Ani",
        "Enemy_{0}_Off_Ani",     "Enemy_{0}_ON_Ani"};
    // Case matters: "Attack3_q" and "Attack3_Q" are separate entries.
    static constexpr const char* BossStates[] = {
        "Boss_{0}_Idle_Ani",      "Boss_{0}_Run_Ani",       "Boss_{0}_Attack_Ani",    "Boss_{0}_Attack1_Ani",
        "Boss_{0}_Attack1_q_Ani", "Boss_{0}_Attack1_h_Ani", "Boss_{0}_Attack1_a_Ani", "Boss_{0}_Attack2_Ani",
        "Boss_{0}_Attack3_Ani",   "Boss_{0}_Attack3_q_Ani", "Boss_{0}_Attack3_h_Ani", "Boss_{0}_Attack4_Ani",
        "Boss_{0}_Attack5_Ani",   "Boss_{0}_Attack6_Ani",   "Boss_{0}_Attack6q_Ani",  "Boss_{0}_Attack6h_Ani",
        "Boss_{0}_Attack3_Q_Ani", "Boss_{0}_Hit_Ani",       "Boss_{0}_Die_Ani",       "Boss_{0}_DieQ_Ani",
        "Boss_{0}_Run_q_Ani",     "Boss_{0}_Run_l_Ani",     "Boss_{0}_Call_Ani",      "Boss_{0}_Chuixiong_Ani",
        "Boss_{0}_Bianshen_Ani",  "Boss_{0}_Zhuanshen_Ani"};
    static constexpr const char* PlayerStates[] = {
        "Player_{0}_Idle_Ani", "Player_{0}_Run_Ani", "Player_{0}_Attack_Ani", "Player_{0}_Attack_q_Ani",
        "Player_{0}_Hit_Ani",  "Player_{0}_Die_Ani", "Player_{0}_Born_Ani",   "Player_{0}_Stop_Ani"};
    // These end in a lower-case "_ani", unlike the other three lists.
    static constexpr const char* WingManStates[] = {"WingMan_{0}_Attack2_h_ani", "WingMan_{0}_Attack2_q_ani"};
};
