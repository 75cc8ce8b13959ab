Worlds = {}

-- Has a copy of the template Landscape show that world. One beyond the list looks like the last.
function Worlds.Show(landscape, worldId)
    local shown = math.max(1, math.min(worldId, #WorldDataList))
    for id in ipairs(WorldDataList) do
        Panel.Find(landscape, "Picture" .. id):SetActive(id == shown)
    end
    Panel.SetText(landscape, "World", CommonUtil.Text(WorldDataList[shown].Name))
end
