-- A banner across the field, for a second. Data: a language id. Some battles go on only when it has closed.
--
-- A hit can ask for the same words while they still stand, so the last ones outlive their panel's run of this file.
local last = UIGameTipsDialog and UIGameTipsDialog.last or {}
UIGameTipsDialog = { last = last }

local root

function UIGameTipsDialog.Awake(rect, panel)
    root = rect
    Panel.PopIn(root)
    Panel.CloseAfter(panel, 1)
end

function UIGameTipsDialog.SetData(data)
    local window = Panel.Find(root, "Window")
    if not IsNull(last.window) then
        local covered = last.textId == data[1] and window or last.window
        covered:SetActive(false)
        if covered == window then
            return
        end
    end
    last.window, last.textId = window, data[1]
    Panel.SetText(root, "Window/Message", CommonUtil.Text(data[1]))
end
