UISettings = {}

-- Also the names of their buttons.
local LANGUAGES = { "English", "ChineseSimplified" }
local CHOSEN, OTHER = "#5CC84C", "#B4BCCE"
local LINKED_KEY = "GameCenter_User_ID" -- compiled code stores it after a link

local root
local stopListening = {}

local function BindSwitch(path, isOn, set)
    local switch = Panel.Find(root, path, Engine.Toggle)
    switch:SetIsOnSilently(isOn)
    switch:AddListener(function(on)
        set(on)
        LuaHelper.PlaySFX("ogg_sfx_ButtonClick")
    end)
end

local function ShowLanguage()
    for _, language in ipairs(LANGUAGES) do
        local button = Panel.Find(root, "Window/Language/" .. language, Engine.Image)
        button.Color = language == LanguageManager.LanguageType and CHOSEN or OTHER
    end
    local app = CommonUtil.SharedData(ModelConst.SETTING_DATA)
    Panel.SetText(root, "Window/Version", CommonUtil.Text(1205, app.Version, app.ResourceVersion))
end

local function ShowUnread(count)
    Panel.Find(root, "Window/Support/Unread"):SetActive(count > 0)
    Panel.SetText(root, "Window/Support/Unread/Count", math.min(count, 99))
end

local function BindSupport(panel)
    ShowUnread(HelpManager.UnreadMsgCount)
    HelpManager.OnReceiveUnreadMessageFromHelpShftSDK = ShowUnread
    HelpManager.requestUnreadMessagesCount()
    Panel.OnClick(panel, "Window/Support/Button", HelpManager.showFAQs)
end

local function BindAccount(panel)
    local function Show()
        local isLinked = LumoFramework.UPlayerPrefs.GetString(LINKED_KEY, "") ~= ""
        Panel.Find(root, "Window/Account/Button"):SetActive(not isLinked)
        Panel.Find(root, "Window/Account/Linked"):SetActive(isLinked)
    end
    Show()
    stopListening = {
        Panel.Listen(BinderCommandEvent.LoginSuccess, Show),
        Panel.Listen(BinderCommandEvent.LoginFalier, function()
            Panel.ShowTip(CommonUtil.Text(196))
        end),
    }
    Panel.OnClick(panel, "Window/Account/Button", function()
        Panel.PostEvent(BinderCommandEvent.LoginGooglePlay)
    end)
end

function UISettings.Awake(rect, panel)
    root = rect
    Panel.CloseOnClick(panel, "Window/Close")
    BindSwitch("Window/Sound/Switch", Settings.IsSoundOn(), Settings.SetSoundOn)
    BindSwitch("Window/Music/Switch", Settings.IsMusicOn(), Settings.SetMusicOn)
    for _, language in ipairs(LANGUAGES) do
        Panel.OnClick(panel, "Window/Language/" .. language, function()
            Settings.SetLanguage(language)
        end)
    end
    BindSupport(panel)
    BindAccount(panel)
    Events.On(Events.LanguageChanged, ShowLanguage, panel)
end

function UISettings.OnOpen()
    ShowLanguage()
    Panel.PopIn(root)
end

function UISettings.OnDestroy()
    HelpManager.OnReceiveUnreadMessageFromHelpShftSDK = nil
    for _, stop in ipairs(stopListening) do
        stop()
    end
end
