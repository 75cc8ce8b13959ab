std = "luajit"
max_line_length = 120
-- Modules and models are globals, since compiled code finds them by name.
allow_defined_top = true
ignore = {
    "131", -- a global that no script reads: compiled code does
    "212", -- an argument that a hook doesn't need
}
-- What compiled code publishes.
globals = {
    "AIManager", "ArenaTankItem", "BattleCommandEvent", "BattleReportResult", "BinderCommandEvent", "CommonUtility",
    "DragDropManager", "EBattleState", "EnemyHealthView", "Engine", "EntityManager", "EntityType", "GameAnalyze",
    "GameCommandEvent", "GameLogic", "GameNode", "HelpManager", "IsNull", "LanguageManager", "LuaHelper",
    "LumoFramework", "ModelConst", "ObjectSettings", "PageView", "PurchaseManager", "Routine",
    "SelfChooseItemPressButton", "Ticks", "UIClickOutSideButton", "UIEscManager", "UIGameSkill", "UIRotate",
    "UISimpleTipViewNoDestroy", "UIVertical", "Util", "VantorManager", "VellumCellLuaBehaviour",
}
