-- The player's choices. They are saved at once, under the keys that the battle's own settings dialog uses.
Settings = {}

local Prefs = LumoFramework.UPlayerPrefs
local SOUND_KEY = "User_Setting_Sound"
local MUSIC_KEY = "User_Setting_Music"

function Settings.IsSoundOn()
    return Prefs.GetBool(SOUND_KEY, true)
end

function Settings.IsMusicOn()
    return Prefs.GetBool(MUSIC_KEY, true)
end

function Settings.Apply()
    local sounds = LuaHelper.GetSoundManager()
    sounds.SfxEnable = Settings.IsSoundOn()
    sounds.BgmEnable = Settings.IsMusicOn()
    if sounds.BgmEnable then
        sounds:BgmUnPause()
    else
        sounds:BgmPause()
    end
end

local function Switch(key, on)
    Prefs.SetBool(key, on)
    Prefs.Save()
    Settings.Apply()
end

function Settings.SetSoundOn(on)
    Switch(SOUND_KEY, on)
end

function Settings.SetMusicOn(on)
    Switch(MUSIC_KEY, on)
end

-- "English" or "ChineseSimplified". Fixed labels follow by themselves; texts that a script composes need the event.
function Settings.SetLanguage(language)
    LanguageManager.SetLanguageType(language)
    Prefs.Save()
    Events.Emit(Events.LanguageChanged)
end
