-- Battle attributes: the server numbers them, the battle reads them by name.
AttrCenter = {}

local NAMES = {
    "Hp", "Atk", "AtkRange", "AtkSpeed", "MoveSpeed", "Crit", "CritRes", "CritDmg", "Parry", "ParryDmg", "Dodge",
    "DmgRate", "DmgReduce", "HpRate", "AtkRate", "AtkSpeedRate", "MoveSpeedRate", "PointRate", "RestoreHp",
    "BattleExpRate", "AirDmgRate", "GroundDmgRate", "LongDmgRate", "ShortDmgRate", "BossDmgRate", "MonsterDmgRate",
    [31] = "EleFireRate", [32] = "EleIceRate", [33] = "EleThunderRate", [34] = "EleCorrodeRate",
    [35] = "EleFireRes", [36] = "EleIceRes", [37] = "EleThunderRes", [38] = "EleCorrodeRes",
    [40] = "CureHpRate", [41] = "GeneralDmgRate", [42] = "SkillDmgRate", [43] = "MpRate", [44] = "BaseMp",
    [45] = "RestoreMp", [51] = "BurningDmgRate", [52] = "SlowDownDmgRate",
}
-- These have a twin, 100 higher, that the whole team gets.
for _, id in ipairs { 6, 8, 9, 12, 13, 14, 15, 16, 17, 21, 22, 23, 24, 25, 31, 32, 33, 34, 40, 41, 42, 43 } do
    NAMES[100 + id] = "Team" .. NAMES[id]
end

-- What every tank starts from: range, tenths of a unit a second, critical hits per mille, energy a second.
local COMMON = { AtkRange = 30, MoveSpeed = 48, Crit = 50, CritDmg = 1800, RestoreMp = 7 }

-- What each of these gains with a tank's level, as a share of its first value.
local GROWTH = { Hp = 0.1, Atk = 0.1 }

-- A tank's "attrInfo": its row's values at that level, overridden by the server's list of PropertyFloat.
function AttrCenter.AttrInfoOf(tankId, level, properties)
    local row = TankDataList.GetById(tankId)
    local info = {}
    for _, source in ipairs { COMMON, row and row.Attributes } do
        for name, value in pairs(source) do
            info[name] = value
        end
    end
    for name, share in pairs(GROWTH) do
        info[name] = info[name] and math.floor(info[name] * (1 + share * math.max(level - 1, 0)) + 0.5)
    end
    for _, property in ipairs(properties) do
        local name = NAMES[property.PropertyKey]
        if name then
            info[name] = math.floor(property.PropertyValue + 0.5)
        end
    end
    return info
end

-- Writes the attributes of the player's tank into the battle's AttrItemData.
function AttrCenter.RefreshAttrItemData(attrItemData, actorId)
    for name, value in pairs(TankModel.GetTankDataById(actorId).attrInfo) do
        attrItemData[name] = value
    end
end
