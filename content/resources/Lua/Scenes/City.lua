local City = {}

local Home, SampleCity = require("Home"), require("SampleCity")

function City.Open()
  Home.ShowHint("Tap a building to send the worker. Drag to look around.")
  SampleCity.Open(function(building) Home.ShowHint("The worker is at the " .. building .. ".") end)
end

City.Close = SampleCity.Close

return City
