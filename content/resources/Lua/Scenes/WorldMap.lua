local WorldMap = {}

local Home, SampleWorldMap = require("Home"), require("SampleWorldMap")

function WorldMap.Open()
  Home.ShowHint("Tap the fog to lift it. Drag to look around.")
  SampleWorldMap.Open()
end

WorldMap.Close = SampleWorldMap.Close

return WorldMap
