CommonUtil = {}

local UNITS = { "K", "M", "B", "T", "Qa", "Qi" }

-- "9999" stays, "12345" becomes "12.3K". Works on the digits, so that 64-bit amounts are exact and never rounded up.
function CommonUtil.ToBigNumber(amount)
    local text = type(amount) == "number" and ("%.0f"):format(amount) or amount
    local sign, digits = text:match("^(-?)(%d+)$")
    if not digits or #digits <= 4 then
        return text
    end
    local unit = math.min(math.floor((#digits - 1) / 3), #UNITS)
    local whole = #digits - 3 * unit
    local tenth = digits:sub(whole + 1, whole + 1)
    return sign .. digits:sub(1, whole) .. (tenth == "0" and "" or "." .. tenth) .. UNITS[unit]
end

-- The text of that id in the player's language, with {0}, {1} … replaced by the further arguments.
function CommonUtil.Text(id, ...)
    local arguments = { ... }
    return (LanguageManager.Get(id):gsub("{(%d)}", function(index)
        return tostring(arguments[index + 1])
    end))
end

-- A chapter's id is 10000 + 100 × world + its number in that world.
function CommonUtil.WorldAndChapter(stageId)
    return math.floor(stageId / 100) % 100, stageId % 100
end

-- The compiled data object under one of the ids of ModelConst.
function CommonUtil.SharedData(id)
    return LumoFramework.InjectorFactory.GetInstanceInLua("ModelCenter").DataMgr:GetBusinessData(id)
end
