-- A line that goes away by itself. Data: its text.
UICommonTips = {}

local SECONDS = 2.5

local root

function UICommonTips.Awake(rect, panel)
    root = rect
    Panel.PopIn(root)
    Panel.CloseAfter(panel, SECONDS)
end

function UICommonTips.SetData(data)
    Panel.SetText(root, "Window/Message", data[1])
end
