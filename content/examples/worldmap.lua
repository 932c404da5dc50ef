-- Reveals a province, shows the borders of two alliances and changes them, and marches an army over three way points. The
-- module is content/resources/Lua/SampleWorldMap.lua.
--
--   ./run --offline --script content/examples/worldmap.lua
local SampleWorldMap = require("SampleWorldMap")

SampleWorldMap.Open()
print("the fog has lifted: " .. tostring(WorldMapFogState.Instance:GetFogIsClearByXy(60, 40)))

local loops, hasChanged, hasArrived = 0, false, false
SampleWorldMap.March({ { 53, 39 }, { 58, 39 }, { 61, 43 } }, function() hasArrived = true end)

-- Borders are drawn in later frames, and a change is computed in the background.
table.insert(OnUpdate, function()
  if SampleWorldMap.LoopCount() ~= loops then
    hasChanged, loops = loops > 0, SampleWorldMap.LoopCount()
    print(loops .. " border loops")
    if not hasChanged then SampleWorldMap.ChangeBorders() end
  end
  if hasChanged and hasArrived then
    hasArrived = false
    print("the army has arrived")
    Engine.Application.Quit()
  end
end)
