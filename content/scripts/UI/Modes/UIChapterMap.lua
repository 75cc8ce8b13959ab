-- The chapters, a page for each world; one that has been reached starts at a click. Data: the world to show.
UIChapterMap = {}

local Text = CommonUtil.Text
local PAGE_WIDTH = 660
local WIDEST_SPACING, ROAD_Y = 250, -170
local LOOKS = {
    won = { color = "#4FB842", mark = "Check" },
    next = { color = "#FBAA25", mark = "Play" },
    locked = { color = "#8FA0BE", mark = "Lock" },
}

local root, self, pages

local function Play(stageId)
    if stageId > PlayerModel.mainStageId then
        return Panel.ShowTip(Text(2112))
    end
    Battle.Start(stageId == PlayerModel.mainStageId and Battle.NextStageId() or stageId)
end

local function AddStop(page, stageId, x)
    local frontier = PlayerModel.mainStageId
    local isWon = stageId < frontier or stageId == frontier and PlayerModel.HasWonAll
    local look = LOOKS[isWon and "won" or stageId == frontier and "next" or "locked"]
    local stop = Panel.Copy(page, "Stop", page, "Chapter" .. stageId)
    stop.AnchoredPosition = Engine.Vec2(x, ROAD_Y)
    Panel.Find(stop, "Ground", Engine.Image).Color = look.color
    Panel.SetSprite(stop, "Mark", look.mark)
    Panel.SetText(stop, "Number", ("%d-%d"):format(CommonUtil.WorldAndChapter(stageId)))
    Panel.OnButton(self, stop.Object, function()
        Play(stageId)
    end)
end

local function ShowPage(index)
    local isReached = WorldDataList[index + 1].Chapters[1] <= PlayerModel.mainStageId
    Panel.SetText(root, "Window/Hint", Text(isReached and 2111 or 2112))
    Panel.Find(root, "Window/Previous"):SetActive(index > 0)
    Panel.Find(root, "Window/Next"):SetActive(index < #WorldDataList - 1)
end

function UIChapterMap.Awake(rect, panel)
    root, self = rect, panel
    local content = Panel.Find(root, "Window/Pages/Viewport/Content").Transform
    content.SizeDelta = Engine.Vec2(PAGE_WIDTH * #WorldDataList, content.SizeDelta.y)
    for id, world in ipairs(WorldDataList) do
        local page = Panel.Copy(root, "Window/Page", content, "World" .. id)
        page.AnchoredPosition = Engine.Vec2(PAGE_WIDTH * (id - 0.5), 0)
        Worlds.Show(page, id)
        local spacing = math.min(WIDEST_SPACING, PAGE_WIDTH / #world.Chapters)
        for index, stageId in ipairs(world.Chapters) do
            AddStop(page, stageId, spacing * (index - (#world.Chapters + 1) / 2))
        end
    end

    pages = Panel.Find(root, "Window/Pages", PageView)
    pages.OnPageChanged = ShowPage
    Panel.OnClick(panel, "Window/Previous", function()
        pages:PrePage()
    end)
    Panel.OnClick(panel, "Window/Next", function()
        pages:NextPage()
    end)
    Panel.CloseOnClick(panel, "Window/Ok")
    Panel.PopIn(root)
end

function UIChapterMap.SetData(data)
    pages:InitPage(#WorldDataList)
    pages:TurnToPage(math.max(1, math.min(data[1] or 1, #WorldDataList)) - 1, true)
end
