UISettings = {}

-- Also the names of their buttons.
local LANGUAGES = { "English", "ChineseSimplified" }
local CHOSEN, OTHER = "#5CC84C", "#B4BCCE"

local root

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
    Events.On(Events.LanguageChanged, ShowLanguage, panel)
end

function UISettings.OnOpen()
    ShowLanguage()
    Panel.PopIn(root)
end
