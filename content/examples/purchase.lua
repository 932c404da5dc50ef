-- Buys a pack of gems. Kill it in the middle and run it again on the same data folder: the open purchase is credited
-- first.
--
--   ./run --script content/examples/purchase.lua
local Shop = require("SampleShop")

Shop.Open(function()
  print("gems before: " .. Shop.Gems())
  print("300gems14 costs " .. IapManager.GetProductFormattedPrice("300gems14"))
  Shop.Buy("300gems14", 42, function(code, answer)
    if code == 0 then
      print("credited, gems: " .. Shop.Gems())
    else -- what the player has to hear depends on what he still waits for
      print("not credited", code, answer, Shop.Awaited())
    end
    Engine.Application.Quit()
  end)
end)
