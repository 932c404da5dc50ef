-- Opens a small city, sends its worker to the sawmill and quits when he is there. The module is
-- content/resources/Lua/SampleCity.lua.
--
--   ./run --offline --script content/examples/city.lua
local SampleCity = require("SampleCity")

SampleCity.Open()
SampleCity.SendWorker("sawmill", function(x, y)
  print(("the worker has arrived at %d, %d"):format(x, y))
  Engine.Application.Quit()
end)
