-- The scripts' side of the fight game's panels: it makes the UI root manager, registers the modules that LayoutMgr doesn't
-- make itself, and steps them all.
local FightPanels = {}

local FightHud = require("FightHud")

local MODULES = {
  "MainModule", "FightModule", "LoadingMoudle", "FightResultModule", "RoomModule", "HeroSelectModule",
  "ResultFailModule", "ABTestModule", "GetHeroModule", "GetRewardModule",
}

-- A notice stands in place of the progress.
local function ShowLoadingProgress(notice)
  local screen = MavoGame.Client.Inst().m_uiResInit
  if not (screen and screen:IsShow()) then return end
  local isLoading = MavoGame.GameServerManager.Instance.IsRunning
  local progress = isLoading and MavoGame.SceneMgr.Instance:GetMapLoadProcess().fPercent or 0
  screen:SetTitleText("The arena")
  screen:SetText(notice or string.format("Loading %d%%", math.floor(progress * 100)))
  screen:SetProgress(progress)
end

-- Once for each run of the scripts. `getNotice` tells what the player waits for, or nil.
function FightPanels.Register(layout, getNotice)
  local roots = MavoGame.GUIMgr.CreateInstance(false)
  roots:Init()
  for _, name in ipairs(MODULES) do layout:Register(MavoGame[name]()) end
  table.insert(OnUpdate, function()
    local time, delta = Engine.Clock.time, Engine.Clock.delta
    if not roots.AutoUpdate then roots:Update(time, delta) end -- the client updates one that it has made
    layout:Update(time, delta)
    local notice = getNotice()
    ShowLoadingProgress(notice)
    FightHud.ShowNotice(notice)
  end)
end

return FightPanels
