-- Plays a card battle of two waves on the screen, and prints the record that the program `battle` gives for it, too.
-- Tap a hero whose energy is full to cast its ultimate.
--
--   ./run --offline --script content/examples/battle.lua
local CardBattle = require("CardBattle")

local function Read(name)
  local file <close> = assert(io.open(Engine.Application.dataPath .. "/battle/" .. name))
  return file:read("a")
end

local function Finish(record)
  CardBattle.Close()
  print(record)
  Engine.Application.Quit()
end

CardBattle.LoadTables(Read("tables.json"))
-- Effects are found through the fight game's list of resources, which loads during the first frames.
require("Fight").Prepare(function() CardBattle.Play(Read("two_waves.json"), Finish) end)
