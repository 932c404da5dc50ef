-- The reload ends these scripts, and the new ones open the home window after their login.
local Reload = {}

function Reload.Open() MVUINew.Reload() end

function Reload.Close() end

return Reload
