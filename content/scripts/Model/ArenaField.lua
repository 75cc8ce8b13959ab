-- The arena's ground and the tanks on it. Each side has nine places, numbered from 0, row by row from the front.
ArenaField = {
    Places = 9,
    Own = { Type = EntityType.Hero, Facing = 1, Mark = "prefab_ArenaOwnMark", Pad = "prefab_ArenaOwnPad" },
    Rival = { Type = EntityType.OppositeHero, Facing = -1,
              Mark = "prefab_ArenaRivalMark", Pad = "prefab_ArenaRivalPad" },
}

-- In world units: the middle of the map "Arena", the gap to each front row, and those between rows and columns.
local MIDDLE_X, MIDDLE_Z = 10.5, 21.7
local FRONT, ROW, COLUMN = 2.8, 2.4, 3
local COLUMNS = 3
-- With their own health, tanks would fall before any has filled its energy.
local ATTACK_RATE, HEALTH_RATE = 1, 3

function ArenaField.PointOf(side, place)
    local row, column = math.floor(place / COLUMNS), place % COLUMNS - 1
    return Engine.Vec3(MIDDLE_X + side.Facing * column * COLUMN, 0, MIDDLE_Z - side.Facing * (FRONT + row * ROW))
end

-- The player's place at that point of the ground; nil when it lies outside them all.
function ArenaField.PlaceAt(x, z)
    for place = 0, ArenaField.Places - 1 do
        local point = ArenaField.PointOf(ArenaField.Own, place)
        if math.abs(point.x - x) <= COLUMN / 2 and math.abs(point.z - z) <= ROW / 2 then
            return place
        end
    end
end

-- At once. The battle's end takes back whatever is under its roots.
local function Spawn(name, parent, point)
    local template = LuaHelper.LoadPrefabSync(name).Root.Transform
    local instance = LuaHelper.GetPoolManager():Spawn(name, template, point, nil, parent, true)
    LuaHelper.UnLoadPrefab(name) -- the pool holds it now
    return instance
end

local pads = {}

function ArenaField.LayPads()
    pads = {}
    for _, side in ipairs { ArenaField.Own, ArenaField.Rival } do
        for place = 0, ArenaField.Places - 1 do
            pads[#pads + 1] = Spawn(side.Pad, GameNode.HeroRoot, ArenaField.PointOf(side, place))
        end
    end
end

function ArenaField.LiftPads()
    for _, pad in ipairs(pads) do
        LuaHelper.DeSpawnToPool(pad)
    end
end

function ArenaField.Put(entity, side, place)
    entity.Transform.Position = ArenaField.PointOf(side, place)
    entity:SetEntityRotation(Engine.Quat.FromEuler(Engine.Vec3(0, side.Facing > 0 and 0 or 180, 0)))
end

-- The entity of a tank as TankModel describes it. It stands still until its EnableBT.
function ArenaField.AddTank(tank, side, place)
    local object = Spawn("prefab_Tank_" .. tank.tankId, GameNode.HeroRoot, ArenaField.PointOf(side, place)).Object
    local entity = LuaHelper.AddComponent(object, "AIHeroEntity")
    entity:InitAttributeData(tank.attrInfo, ATTACK_RATE, HEALTH_RATE)
    entity:Init(EntityManager.GenerateSerialId(), tank.tankId, side.Type)
    entity:InitTalentData(tank.attackLevel, tank.activeSkillLevel, tank.passiveSkill1Level, tank.passiveSkill2Level,
        tank.passiveSkill, tank.equipSkills)
    ArenaField.Put(entity, side, place)
    Spawn(side.Mark, entity.BottomTransform)

    if side == ArenaField.Own then
        entity:AttachHeroHealthBar()
        LuaHelper.AddComponent(object, "ArenaDragTank"):SetPostionList(tank.tankId)
    else
        local bar = Spawn("prefab_HPbar_Rival", GameNode.UI3DRoot):GetComponent(EnemyHealthView)
        entity.healthView, bar.ownerTransform = bar, entity.Transform
        bar:Init(entity)
    end
    return entity
end
