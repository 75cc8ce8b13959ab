-- What every NPC offers: one skill of its store, or repairs. Data: a StageGateStoreLuaData, or nothing.
UIInGameNpcDialog = {}

local REPAIR_BUFF = 111
local DEFAULT_STORE = 2

local show, hasOffered

function UIInGameNpcDialog.Awake(root, panel)
    GameLogic.SetPause(true)
    show = SkillCards.Bind(panel, function()
        panel:Close(true)
    end)
    Panel.SetText(root, "Window/Action/Label", CommonUtil.Text(1805))
    Panel.OnClick(panel, "Window/Action", function()
        LuaHelper.AddBuffSelf(REPAIR_BUFF)
        panel:Close(true)
    end)
    Panel.PopIn(root)
end

function UIInGameNpcDialog.SetData(data)
    hasOffered = true
    show(Battle.Skills():RandomNpcSkill(data[1] and data[1].interactId or DEFAULT_STORE))
end

function UIInGameNpcDialog.OnOpen()
    if not hasOffered then
        UIInGameNpcDialog.SetData({})
    end
end

function UIInGameNpcDialog.OnDestroy()
    GameLogic.SetPause(false)
end
