local Arena = {}

local Fight, Home = require("Fight"), require("Home")

Arena.Prepare = Fight.Prepare

function Arena.Open()
  Fight.PlayByHand(function(isWon) Home.Open(isWon and "You have beaten the ogre." or "You have lost the fight.") end)
end

Arena.Close = Fight.Leave

return Arena
