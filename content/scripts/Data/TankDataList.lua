-- Every tank that a player can own, in the roster's order. Name and Role are language ids; Attributes hold until the
-- server sends the tank's own. A tank whose skills have several ids in the table Actor also says how many: SkillLevels.
TankDataList = {
    { Id = 1001, Name = 1401, Role = 1451, Attributes = { Hp = 1200, Atk = 110, AtkSpeed = 750 } },
    { Id = 1002, Name = 1402, Role = 1452, Attributes = { Hp = 900, Atk = 100, AtkSpeed = 520 } },
    { Id = 1003, Name = 1403, Role = 1453, Attributes = { Hp = 1800, Atk = 85, AtkSpeed = 450 } },
    { Id = 1007, Name = 1407, Role = 1453, Attributes = { Hp = 1600, Atk = 100, AtkSpeed = 950 } },
    { Id = 1011, Name = 1404, Role = 1454, Attributes = { Hp = 850, Atk = 125, AtkSpeed = 900 } },
}

-- Nil for a tank that these scripts don't know.
function TankDataList.GetById(tankId)
    for _, row in ipairs(TankDataList) do
        if row.Id == tankId then
            return row
        end
    end
end
