-- Every tank that a player can own, in the roster's order. Name and Role are language ids; Attributes hold until the
-- server sends the tank's own.
TankDataList = {
    { Id = 1001, Name = 1401, Role = 1451, Color = "#6CCB5F", Attributes = { Hp = 1000, Atk = 100 } },
    { Id = 1002, Name = 1402, Role = 1452, Color = "#4FB0F5", Attributes = { Hp = 700, Atk = 130 } },
    { Id = 1003, Name = 1403, Role = 1453, Color = "#F5A93F", Attributes = { Hp = 1600, Atk = 70 } },
    { Id = 1004, Name = 1404, Role = 1454, Color = "#F2705F", Attributes = { Hp = 650, Atk = 190 } },
    { Id = 1005, Name = 1405, Role = 1452, Color = "#58D6C4", Attributes = { Hp = 800, Atk = 140 } },
    { Id = 1006, Name = 1406, Role = 1451, Color = "#B58CF2", Attributes = { Hp = 1200, Atk = 125 } },
    { Id = 1007, Name = 1407, Role = 1453, Color = "#C9CF6A", Attributes = { Hp = 2100, Atk = 85 } },
    { Id = 1008, Name = 1408, Role = 1454, Color = "#F28CC0", Attributes = { Hp = 750, Atk = 240 } },
}

-- Nil for a tank that these scripts don't know.
function TankDataList.GetById(tankId)
    for _, row in ipairs(TankDataList) do
        if row.Id == tankId then
            return row
        end
    end
end
