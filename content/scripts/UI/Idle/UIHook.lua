-- Collects idle rewards: those that have gathered or, in the template that has "Window/Watch", an hour's for a video.
UIHook = {}

local Text = CommonUtil.Text
local GATHERED, QUICK = 1, 2 -- kinds of collection
local QUICK_AD = 103

function UIHook.Awake(root, panel)
    local isQuick = Util.Child(root, "Window/Watch") ~= nil
    local button = isQuick and "Window/Watch" or "Window/Collect"

    local function Show()
        local reward = (isQuick and HookModel.quickRewardList or HookModel.rewardList)[1]
        local minutes = math.floor(HookModel.time / 60)
        local left = HookModel.freeQuickCollections
        Panel.SetText(root, "Window/Reward/Amount", CommonUtil.ToBigNumber(reward and reward.rewardNum or 0))
        Panel.SetText(root, "Window/Message", isQuick and Text(1915, left)
            or Text(1911, math.floor(minutes / 60), minutes % 60, HookModel.additionValue))
        local canCollect = reward ~= nil and (not isQuick or left > 0)
        Panel.Find(root, button):SetActive(canCollect)
        Panel.Find(root, "Window/Later"):SetActive(not canCollect)
    end
    Show()
    Net.On("HookState", Show, panel)
    Net.Send("AskHookState") -- time has passed since the server last told

    Panel.OnClick(panel, button, function()
        if isQuick then
            Panel.WatchAd(panel, QUICK_AD, function()
                Net.Send("CollectHook", { type = QUICK })
            end)
        else
            Net.Send("CollectHook", { type = GATHERED })
        end
    end)
    Net.On("HookCollected", function(result)
        panel:Close(true)
        Panel.ShowRewards(result.rewardList)
        LuaHelper.GetLuaManager():RefreshHookScene()
    end, panel)
    Panel.CloseOnClick(panel, "Window/Close")
    Panel.PopIn(root)
end
