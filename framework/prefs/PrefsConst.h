#pragma once

namespace LumoFramework {

/// The keys of `UPlayerPrefs`. Beside each stands the kind it is read as, and its default unless that is 0 or empty.
struct PrefsConst {
    // The tutorial.
    static constexpr char Newbie_Battle[] = "Newbie_Battle_1";                 ///< bool: its battle is finished
    static constexpr char Newbie_Rune_Tips[] = "Newbie_Rune_Tips";             ///< bool: the tip was shown
    static constexpr char Newbie_NPC_Tips[] = "Newbie_NPC_Tips";               ///< bool
    static constexpr char Newbie_Trap_Tips[] = "Newbie_Trap_Tips";             ///< bool
    static constexpr char Newbie_Guide_Step_Id[] = "Newbie_Guide_Step_Id";     ///< int: the last step reached
    static constexpr char Newbie_Guide_Step_Time[] = "Newbie_Guide_Step_Time"; ///< long: when, in seconds since 1970
    static constexpr char UpShootGuide[] = "UpShootGuide";                     ///< int: 1 first page seen, 2 finished

    // Settings.
    static constexpr char Auto_Skill[] = "Auto_Skill";                       ///< bool
    static constexpr char User_Language[] = "User_Languaged";                ///< text: the language's name
    static constexpr char User_Setting_Sound[] = "User_Setting_Sound";       ///< bool, true
    static constexpr char User_Setting_Music[] = "User_Setting_Music";       ///< bool, true
    static constexpr char User_Setting_JS_Size[] = "User_Setting_JS_Size";   ///< int: the joystick's, in hundredths
    static constexpr char User_Setting_JS_Alpha[] = "User_Setting_JS_Alpha"; ///< int: in hundredths
    static constexpr char PrivacyPolicy[] = "PrivacyPolicy";                 ///< bool: accepted

    // Account and device; all texts.
    static constexpr char GameCenter_User_ID[] = "GameCenter_User_ID";
    static constexpr char User_Device_ID[] = "User_Device_ID";
    static constexpr char User_Time_Zone[] = "User_Time_Zone";
    static constexpr char User_Device_Country[] = "User_Device_Country";
    static constexpr char User_Device_Model[] = "User_Device_Model";
    static constexpr char User_Device_Lang[] = "User_Device_Lang";
    static constexpr char User_Device_SysVer[] = "User_Device_SysVer";
    static constexpr char Token_Login[] = "Token_Login";

    // Progress.
    static constexpr char Unlock_Chapter[] = "Unlock_Chapter_1";               ///< int, 10100
    static constexpr char Unlock_Level[] = "Unlock_Level_1";                   ///< int
    static constexpr char Current_Normal_Chapter[] = "Current_Normal_Chapter"; ///< int, 10100

    // The run in progress.
    static constexpr char Battle_Finish[] = "Battle_Finish_1";                   ///< bool, true: there is none
    static constexpr char Current_Chapter[] = "Current_Chapter_1";               ///< int, 10100
    static constexpr char Current_Level[] = "Current_Level_1";                   ///< int
    static constexpr char Level_Finished[] = "Level_Finished_1";                 ///< bool
    static constexpr char Stage_Mark[] = "Stage_Mark_1";                         ///< text: the run's identifier
    static constexpr char Game_Stage_Exp_Level[] = "Game_Stage_Exp_Level";       ///< int, 1
    static constexpr char Game_Stage_Current_Exp[] = "Game_Stage_Current_Exp";   ///< int
    static constexpr char Game_Stage_Skill_Picks[] = "Game_Stage_Skill_Picks";   ///< int: level-ups without a pick yet
    static constexpr char Game_Stage_Skill_Choice[] = "Game_Stage_Skill_Choice"; ///< int, -1: a level with its own pick
    static constexpr char Game_Stage_Waiting_Npcs[] = "Game_Stage_Waiting_Npcs"; ///< ints: whom a restart brings back
    static constexpr char Game_Stage_Current_Gold[] = "Game_Stage_Current_Gold"; ///< int
    static constexpr char Skill_LearnedSkills[] = "Skill_LearnedSkills";         ///< text: "id,count;" for each
    static constexpr char Skill_Pool_Level[] = "Skill_Pool_Level";               ///< int, 1
    static constexpr char Hero_LastCurHP[] = "Hero_LastCurHP_{0}";               ///< long; {0} is the hero's actor id
    static constexpr char Hero_Dead[] = "Hero_Dead";                             ///< bool: the run can't be resumed
    static constexpr char Send_BattleReport[] = "Send_BattleReport_1";           ///< bool: the report was answered
    static constexpr char CurGame_RollSkill_Time[] = "CurGame_RollSkill_Time";   ///< int: skill re-rolls used
    static constexpr char CurGame_Rool_Free_Time[] = "CurGame_Rool_Free_Time";   ///< int: free ones used
    static constexpr char CurGame_WatchAd_Time[] = "CurGame_WatchAd_Time";       ///< int: ads watched
    static constexpr char Master_WatchAd_Time[] = "Master_WatchAd_Time";         ///< int: a second ad counter
    static constexpr char Tank_Record_String[] = "Tank_Record_String";           ///< text, from scripts for analytics
    static constexpr char Tank_Attr_Record_String[] = "Tank_Attr_Record_String"; ///< likewise
    static constexpr char Equip_Record_String[] = "Equip_Record_String";         ///< likewise

    // Install attribution; texts unless told.
    static constexpr char User_InstallChannel[] = "User_InstallChannel";
    static constexpr char User_ChannelType[] = "User_ChannelType";
    static constexpr char User_CampaignID[] = "User_CampaignID";
    static constexpr char User_Campaign[] = "User_Campaign";
    static constexpr char User_Channel[] = "User_Channel";
    static constexpr char User_Install_Time[] = "User_Install_Time";
    static constexpr char User_Channel_Reported[] = "User_Channel_Reported";     ///< bool
    static constexpr char User_Attribute_Reported[] = "User_Attribute_Reported"; ///< bool
    static constexpr char User_Grade[] = "User_Grade";                           ///< int

    // No compiled code uses these.
    static constexpr char Current_Activity_Chapter[] = "Current_Activity_Chapter";
    static constexpr char Current_Elite_Chapter[] = "Current_Elite_Chapter";
    static constexpr char Round_Count[] = "Round_Count_1";
    static constexpr char Drop_Chapter_Items[] = "Drop_Chapter_Items_1";
    static constexpr char ServerError[] = "ServerError";
};

} // namespace LumoFramework
