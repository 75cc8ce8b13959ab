-- What every screen's script needs. `root` is a transform, a path names a child below it: "Window/Ok".
--
-- A screen's file runs again for each panel that is opened, so its locals belong to that panel. Compiled code calls
-- the module of the newest run, so a screen that can be open twice uses only Awake, SetData and OnOpen (the banners).
Panel = {}

local UIManager = LumoFramework.UIManager
local OpenType = LumoFramework.UIOpenType

-- The child, or its component of that class. An error when there is none.
function Panel.Find(root, path, class)
    local child = Util.Child(root, path) or error(("%s has no child %s"):format(tostring(root), path), 2)
    if not class then
        return child
    end
    return child:GetComponent(class) or error(("%s has no %s"):format(tostring(child), tostring(class)), 2)
end

function Panel.SetText(root, path, text)
    Panel.Find(root, path, Engine.Text).Text = tostring(text)
end

-- `name` is that of a sprite in an atlas.
function Panel.SetSprite(root, path, name)
    Panel.Find(root, path, Engine.Image).Sprite = Panel.Sprite(name)
end

-- An active copy of the child under `parent`; answers its transform.
function Panel.Copy(root, path, parent, name)
    local copy = Panel.Find(root, path):Instantiate(parent)
    copy.Name = name
    copy:SetActive(true)
    return copy.Transform
end

-- Until the panel is destroyed.
function Panel.OnButton(panel, object, action)
    panel:AddButtonClick(object, function()
        LuaHelper.PlaySFX("ogg_sfx_ButtonClick")
        action()
    end)
end

function Panel.OnClick(panel, path, action)
    Panel.OnButton(panel, Panel.Find(panel.Transform, path), action)
end

function Panel.CloseOnClick(panel, path)
    Panel.OnClick(panel, path, function()
        panel:Close(true)
    end)
end

-- After unscaled seconds, unless the panel is gone by then.
function Panel.After(panel, seconds, action)
    LuaHelper.SetTimer(seconds, function()
        if not IsNull(panel) then
            action()
        end
    end)
end

function Panel.CloseAfter(panel, seconds)
    Panel.After(panel, seconds, function()
        panel:Close(true)
    end)
end

-- `place` is one of VantorManager.EnterType.
function Panel.WatchAd(panel, place, onReward)
    VantorManager.ShowRewardVideo(place, function(status)
        if status == VantorManager.ADStatus.OnUserEarnedReward and not IsNull(panel) then
            onReward()
        end
    end)
end

function Panel.Sprite(name)
    return LumoFramework.AtlasManager.GetSpriteSync(name)
end

-- The further arguments reach the screen's SetData as one array.
function Panel.Show(name, ...)
    UIManager.ShowUI(name, OpenType.Stack, nil, { ... })
end

function Panel.ShowTip(text)
    Panel.Show("prefab_UICommonTips", text)
end

-- Announces what the server has granted: a list of RewardInfo.
function Panel.ShowRewards(rewards)
    local entries = {}
    for index, reward in ipairs(rewards) do
        entries[index] = reward.rewardId .. "&" .. reward.rewardNum
    end
    if #entries > 0 then
        LuaHelper.ShowGetItemTips(table.concat(entries, "|"))
    end
end

-- From that scale to its own size, also while the game is paused.
function Panel.Grow(transform, scale, seconds)
    transform.LocalScale = Engine.Vec3(scale, scale, 1)
    Engine.Tween.Scale(transform, Engine.Vec3(1, 1, 1), seconds):SetUnscaled()
end

-- Lets the window grow into place.
function Panel.PopIn(root)
    Panel.Grow(Panel.Find(root, "Window").Transform, 0.9, 0.15)
end

-- Posts one of the names of GameCommandEvent to compiled code.
function Panel.PostEvent(name)
    LumoFramework.CommandChannel.GetInstance():PostEventCommand(name)
end

-- Hears one of compiled code's named events until the answered function is called.
function Panel.Listen(name, listener)
    local dispatcher = LumoFramework.CommandChannel.GetInstance().EventDispatcher
    dispatcher:AddListener(name, listener)
    return function()
        dispatcher:RemoveListener(name, listener)
    end
end
