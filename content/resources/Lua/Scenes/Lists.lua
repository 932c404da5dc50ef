local Lists = {}

local Home = require("Home")

local WINDOWS = { "WidgetsWindow", "KitWindow", "BagWindow", "SampleWindow" } -- modules
local shown

local function Show(index)
  shown = index
  require(WINDOWS[shown]).Open()
end

function Lists.Close() require(WINDOWS[shown]).Close() end

function Lists.Open()
  Show(1)
  Home.ShowNextButton(function()
    Lists.Close()
    Show(shown % #WINDOWS + 1)
  end)
end

return Lists
