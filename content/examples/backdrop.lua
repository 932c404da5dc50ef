-- Fades the city in, and then opens a window over its blurred picture. The module is content/resources/Lua/Backdrop.lua.
--
--   ./run --offline --script content/examples/backdrop.lua
local Backdrop = require("Backdrop")

MVUIManager.InitViewLayer({ "Closed", "Main", "Loading" })
local window = MVUIManager.CreateWindow("Sample", true, nil, MVUIManager.GetViewLayerByName("Main")).node
window:SetActive(false)

require("SampleCity").Open()
MVUINew.PlayScreenFade(true, 1)
Engine.Tweens.Wait(1.2):OnComplete(function()
  local camera = Engine.Scene.Find("SampleCity/camera"):GetComponent("Camera")
  Backdrop.Show(window, camera, function() print("the backdrop is up") end)
end)
