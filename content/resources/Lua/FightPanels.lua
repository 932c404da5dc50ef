-- The scripts' side of the fight game's panels: it makes the UI root manager, registers the modules that LayoutMgr doesn't
-- make itself, and steps them all.
local FightPanels = {}

local MODULES = {
  "MainModule", "FightModule", "LoadingMoudle", "FightResultModule", "RoomModule", "HeroSelectModule",
  "ResultFailModule", "ABTestModule", "GetHeroModule", "GetRewardModule",
}

-- What the loading screen says as long as there is nothing to load.
local notice

local function ShowLoadingProgress()
  local screen = MavoGame.Client.Inst().m_uiResInit
  if not (screen and screen:IsShow()) then return end
  local progress = notice and 0 or MavoGame.SceneMgr.Instance:GetMapLoadProcess().fPercent
  screen:SetTitleText("The arena")
  screen:SetText(notice or string.format("Loading %d%%", math.floor(progress * 100)))
  screen:SetProgress(progress)
end

function FightPanels.SetNotice(text) notice = text end

-- Once for each run of the scripts.
function FightPanels.Register(layout)
  local roots = MavoGame.GUIMgr.CreateInstance(false)
  roots:Init()
  for _, name in ipairs(MODULES) do layout:Register(MavoGame[name]()) end
  table.insert(OnUpdate, function()
    local time, delta = Engine.Clock.time, Engine.Clock.delta
    if not roots.AutoUpdate then roots:Update(time, delta) end -- the client updates one that it has made
    layout:Update(time, delta)
    ShowLoadingProgress()
  end)
end

return FightPanels
