local Battle = {}

local CardBattle, Home, Windows = require("CardBattle"), require("Home"), require("Windows")

local function ShowResult(recordText)
  local isWon = require("rapidjson").decode(recordText).result
  local window = Windows.Open("BattleResult", function()
    Home.Open(isWon and "You have won the card battle." or "You have lost the card battle.")
  end)
  Windows.SetText(window, "panel/title", isWon and "Victory" or "Defeat")
end

-- Effects are found through the fight game's list of resources, which loads during the first frames.
Battle.Prepare = require("Fight").Prepare

function Battle.Open() CardBattle.PlaySample(ShowResult) end

function Battle.Close()
  Windows.Close("BattleResult")
  CardBattle.Unload()
end

return Battle
