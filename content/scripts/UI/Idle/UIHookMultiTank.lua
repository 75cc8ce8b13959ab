-- Chooses the tanks of the idle mode: one at least, and no more than it has seats.
UIHookMultiTank = {}

local Text = CommonUtil.Text

local root
local chosen = {} -- tank id → whether it goes

local function Team()
    local ids = {}
    for _, row in ipairs(TankDataList) do
        if chosen[row.Id] then
            ids[#ids + 1] = row.Id
        end
    end
    return ids
end

local function ShowCount()
    Panel.SetText(root, "Window/Count", Text(1921, #Team(), HookModel.tankSlots))
end

local function BindRow(path, tank)
    local isOwned = TankModel.Find(tank.Id) ~= nil
    Panel.SetText(root, path .. "/Name", Text(tank.Name))
    Panel.Find(root, path .. "/Picture", Engine.Image).Color = isOwned and tank.Color or "#B4BCCE"
    Panel.Find(root, path .. "/Missing"):SetActive(not isOwned)
    Panel.Find(root, path .. "/Switch"):SetActive(isOwned)

    local switch = Panel.Find(root, path .. "/Switch", Engine.Toggle)
    switch:SetIsOnSilently(chosen[tank.Id] == true)
    switch:AddListener(function(on)
        LuaHelper.PlaySFX("ogg_sfx_ButtonClick")
        local count = #Team() + (on and 1 or -1)
        if count < 1 or count > HookModel.tankSlots then
            switch:SetIsOnSilently(not on)
            Panel.ShowTip(Text(1922, HookModel.tankSlots))
        else
            chosen[tank.Id] = on
            ShowCount()
        end
    end)
end

function UIHookMultiTank.Awake(rect, panel)
    root = rect
    for _, id in ipairs(HookModel.tankList) do
        chosen[id] = true
    end
    for index, tank in ipairs(TankDataList) do
        BindRow("Window/Tank" .. index, tank)
    end
    ShowCount()

    Panel.OnClick(panel, "Window/Send", function()
        Net.Send("SetHookTeam", { tankIdList = Team() })
    end)
    -- The new state has come before this answer.
    Net.On("HookTeamSet", function()
        panel:Close(true)
        LuaHelper.GetLuaManager():RefreshHookScene()
    end, panel)
    Panel.CloseOnClick(panel, "Window/Close")
    Panel.PopIn(root)
end
