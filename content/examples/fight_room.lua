-- Plays the sample stage in a room. Start it twice: the first game brings the frame server and opens room 1, the second
-- joins it. Both print the same hash at the end.
--
--   ./run --script content/examples/fight_room.lua
--   ./run --script content/examples/fight_room.lua --data /tmp/second

local Fight = require("Fight")
local HOST, PORT = MavoGame.GlobleConfig.s_frameServerIP, MavoGame.GlobleConfig.s_frameServerPort

local function Report(isWon)
  print(string.format("%s with the hash %x", isWon and "won" or "lost", MavoGame.GameServerManager.Instance:StateHash()))
  Engine.Application.Quit()
end

Fight.PlayRoom(HOST, PORT, 1, 2, function(isWon)
  if MavoGame.GameServerManager.Instance.IsRunning then return Report(isWon) end
  print("there is no room yet: opening one")
  Fight.PlayRoom(HOST, PORT, 0, 1, Report)
end)
