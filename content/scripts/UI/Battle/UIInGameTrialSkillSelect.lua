-- The pick before a trial, a defence or a level of waves. Data: a store id. Whoever opens it has paused the game.
UIInGameTrialSkillSelect = {}

-- The stage types whose clock this panel starts; elsewhere compiled code waits for the close.
local STARTS_CLOCK = { [2] = true, [3] = true, [4] = true, [7] = true }

local self, show

local function GoOn()
    local startsClock = STARTS_CLOCK[Battle.Manager():GetCurrentConfigData().Type]
    self:Close(true)
    if startsClock then
        GameLogic.SetPause(false)
        Battle.Signal("TrialStartTimerSignal")
    end
end

function UIInGameTrialSkillSelect.Awake(root, panel)
    self = panel
    UIEscManager.IsKillEsc = true
    show = SkillCards.Bind(panel, "Window", function(offer)
        Battle.Skills():LearnSkill(offer.PassiveSkillID)
        GoOn()
    end)
    Panel.PopIn(root)
end

function UIInGameTrialSkillSelect.SetData(data)
    local offers = Battle.Skills():RandomNpcSkill(data[1])
    show(offers)
    if #offers == 0 then
        Panel.After(self, 0.01, GoOn)
    end
end

function UIInGameTrialSkillSelect.OnDestroy()
    UIEscManager.IsKillEsc = false
end
