-- The first login has failed, and the start-up has ended with that. Data: the error's id, which is also its text's.
UIServerError = {}

local root

function UIServerError.Awake(rect, panel)
    root = rect
    Panel.OnClick(panel, "Window/Quit", Engine.System.Quit)
    Panel.PopIn(root)
end

function UIServerError.SetData(data)
    Panel.SetText(root, "Window/Message", CommonUtil.Text(1512, CommonUtil.Text(data[1]), data[1]))
end
