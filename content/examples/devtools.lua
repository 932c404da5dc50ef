-- Shows the frame rate, the scripts' memory and the network, counts the calls of 100 frames, and prints where it saved them.
--
--   ./run --offline --script content/examples/devtools.lua
local game = Engine.Scene.Find("Game")
for _, overlay in ipairs({ "ShowFPS", "ShowLuaMemory", "ShowNetwork" }) do game:AddComponent(overlay) end

local statistics = game:AddComponent("ShowLuaCFuncCall")
statistics.scene_name = "devtools_example"

local frames = 0
table.insert(OnUpdate, function()
  frames = frames + 1
  game:Find("nothing") -- something to count
  if frames ~= 100 then return end
  print(statistics:Save())
  Engine.Application.Quit()
end)
