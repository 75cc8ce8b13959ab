-- Names the chapter that comes next. Compiled code opens it after a chapter, as the chapter map or the world pass.
UINextChapter = {}

function UINextChapter.Awake(root, panel)
    Panel.SetText(root, "Window/Message", CommonUtil.Text(1102, CommonUtil.WorldAndChapter(PlayerModel.mainStageId)))
    Panel.CloseOnClick(panel, "Window/Ok")
    Panel.PopIn(root)
end
