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
    "BattleReportResult", "CommonUtility", "Engine", "GameCommandEvent", "GameLogic", "IsNull", "LanguageManager",
    "LuaHelper", "LumoFramework", "ModelConst", "PurchaseManager", "UIEscManager", "Util", "VantorManager",
    "VellumCellLuaBehaviour",
}
