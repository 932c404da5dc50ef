-- Plays a card battle of two waves on the screen, and prints the record that the program `battle` gives for it, too.
-- Tap a hero whose energy is full to cast its ultimate.
--
--   ./run --offline --script content/examples/battle.lua
local CardBattle = require("CardBattle")

local function Finish(record)
  CardBattle.Close()
  print(record)
  Engine.Application.Quit()
end

-- Effects are found through the fight game's list of resources, which loads during the first frames.
require("Fight").Prepare(function() CardBattle.PlaySample(Finish) end)
