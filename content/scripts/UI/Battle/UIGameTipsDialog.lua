-- A banner across the field, for a second. Data: a language id. Some battles go on only when it has closed.
UIGameTipsDialog = {}

local root

function UIGameTipsDialog.Awake(rect, panel)
    root = rect
    Panel.PopIn(root)
    Panel.CloseAfter(panel, 1)
end

function UIGameTipsDialog.SetData(data)
    Panel.SetText(root, "Window/Message", CommonUtil.Text(data[1]))
end
