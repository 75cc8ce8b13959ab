-- The player's tanks, as the tables that the battle makes its heroes from.
TankModel = {
    CurTankId = 0,         -- the tank that the player steers
    LastGetTankData = nil, -- where compiled code finds the answer of GetTankDataById
    Tanks = {},            -- in the server's order
}

-- A tank's skills rise with its stars, as far as they have levels.
local function TankOf(detail)
    local row = TankDataList.GetById(detail.tankId)
    local skillLevel = math.max(1, math.min(detail.star, row and row.SkillLevels or 1))
    return {
        tankId = detail.tankId,
        level = detail.level,
        star = detail.star,
        attackLevel = skillLevel,
        activeSkillLevel = skillLevel,
        passiveSkill1Level = skillLevel,
        passiveSkill2Level = skillLevel,
        passiveSkill = {},
        equipSkills = {},
        attrInfo = AttrCenter.AttrInfoOf(detail.tankId, detail.level, detail.propertyFloat),
    }
end

-- Another player's tank, from its MemberTankInfo.
function TankModel.TankOfMember(info)
    return TankOf { tankId = info.tankId, level = info.level, star = info.star,
                    propertyFloat = info.totalPropertyFloat }
end

-- The tank and its place in Tanks; nil when the player doesn't own it.
function TankModel.Find(tankId)
    for index, tank in ipairs(TankModel.Tanks) do
        if tank.tankId == tankId then
            return tank, index
        end
    end
end

-- A tank that the player doesn't own is described as a new one.
function TankModel.GetTankDataById(tankId)
    TankModel.LastGetTankData = TankModel.Find(tankId)
        or TankOf { tankId = tankId, level = 1, star = 1, propertyFloat = {} }
    return TankModel.LastGetTankData
end

-- The name of its sprite.
function TankModel.PictureOf(tankId)
    return "UI_Role_" .. (TankDataList.GetById(tankId) or TankDataList[1]).Id .. "_1_Tex"
end

-- The id of one that the player doesn't own, while there is any.
function TankModel.OneToTry()
    for _, row in ipairs(TankDataList) do
        if not TankModel.Find(row.Id) then
            return row.Id
        end
    end
    return TankModel.CurTankId
end

local function Changed()
    if not TankModel.Find(TankModel.CurTankId) then
        TankModel.CurTankId = TankModel.Tanks[1] and TankModel.Tanks[1].tankId or 0
    end
    Events.Emit(Events.TanksChanged)
end

function TankModel.SetCurrent(tankId)
    TankModel.CurTankId = tankId
    Changed()
end

Net.On("TankList", function(list)
    TankModel.Tanks = {}
    for index, detail in ipairs(list.tankList) do
        TankModel.Tanks[index] = TankOf(detail)
    end
    Changed()
end)

Net.On("Tank", function(detail)
    local _, index = TankModel.Find(detail.tankId)
    TankModel.Tanks[index or #TankModel.Tanks + 1] = TankOf(detail)
    Changed()
end)
