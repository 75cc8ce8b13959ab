-- The travellers who offer skills, by the ids of the table Npc. Name and Speech are language ids. A skill is free
-- unless the row names its Price: "Health", "Video", or "Coins" (the only one with which several can be had).
NpcDataList = {
    [1] = { Panel = "prefab_UIInGameAladDialog", Name = 2001, Speech = 2002 },
    [2] = { Panel = "prefab_UIInGameTrainFactoryDialog", Name = 2003, Speech = 2004 },
    [3] = { Panel = "prefab_UIInGameDevilFactoryDialog", Name = 2005, Speech = 2006, Price = "Health" },
    [5] = { Name = 2007, Speech = 2008, Price = "Video" },
    [6] = { Panel = "prefab_UIInGameSkillShop", Name = 2009, Speech = 2010, Price = "Coins" },
    -- For a panel that is opened without data.
    DefaultStore = 2,
}

-- Without an id that has a row, whoever that panel stands for.
function NpcDataList.Get(npcId, panelName)
    if NpcDataList[npcId] then
        return NpcDataList[npcId]
    end
    for _, row in pairs(NpcDataList) do
        if type(row) == "table" and row.Panel == panelName then
            return row
        end
    end
end
