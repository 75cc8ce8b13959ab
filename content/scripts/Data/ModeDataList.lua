-- The entries of the mode list, in its order. Name, Summary and Rules are language ids. An entry names its Stage, or
-- has a function Enter.
ModeDataList = {
    { Stage = 20101, Name = 1861, Summary = 2201, Rules = 2202, Icon = "Coin", Color = "#FFE9A8" },
    { Stage = 30101, Name = 1862, Summary = 2203, Rules = 2202, Icon = "Skill_Plating", Color = "#CFE8FB" },
    { Stage = 40101, Name = 1863, Summary = 2205, Rules = 2202, Icon = "UI_Role_1001_1_Tex", Color = "#D7F2CC" },
    { Stage = 50101, Name = 1864, Summary = 2207, Rules = 2208, Icon = "Chest", Color = "#FFDDBF" },
    { Stage = 60101, Name = 1865, Summary = 2209, Rules = 2210, Icon = "Skill_Spread", Color = "#E8D8FB" },
    { Stage = 70101, Name = 1866, Summary = 2211, Rules = 2212, Icon = "Skill_Shield", Color = "#CFF3F0" },
    { Stage = 100101, Name = 1867, Summary = 2213, Rules = 2214, Icon = "Boss_4001", Color = "#FBD3CF" },
    { Name = 1868, Summary = 2215, Rules = 2216, Icon = "UI_Role_1007_1_Tex", Color = "#EEF0C8", Enter = function()
        Battle.Start(Battle.TestDriveStageId, TankModel.OneToTry())
    end },
    { Name = 2400, Summary = 2401, Rules = 2406, Icon = "Mode_Arena", Color = "#DCE3F5", Enter = function()
        ArenaModel.Enter()
    end },
}
