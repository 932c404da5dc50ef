-- Plays the sample stage in a room. Start it twice: the first game brings the frame server and opens a room, the second
-- joins it. Both print the same hash at the end.
--
--   ./run --script content/examples/fight_room.lua
--   ./run --script content/examples/fight_room.lua --data /tmp/second

local Fight = require("Fight")
local HOST, PORT = MavoGame.GlobleConfig.s_frameServerIP, MavoGame.GlobleConfig.s_frameServerPort

-- The two players need different ids, also when they start in the same moment. Each has a data folder of his own.
local place = 0
for byte in Engine.Application.persistentDataPath:gmatch(".") do place = (place * 31 + byte:byte()) % (1 << 30) end
math.randomseed(os.time(), place)
print("waiting for the other player")
Fight.PlayRoom(HOST, PORT, nil, math.random(1 << 30), function(isWon, reason)
  local hash = MavoGame.GameServerManager.Instance:StateHash()
  print(reason or string.format("%s with the hash %x", isWon and "won" or "lost", hash))
  Engine.Application.Quit()
end)
