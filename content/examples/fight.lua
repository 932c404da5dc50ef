-- Wins the sample stage of the fight game as a player would, with the stick, the shoot button and the heroes' heads,
-- and prints what the screen shows:
--
--   ./run --offline --script content/examples/fight.lua

local Fight, FightHud, FightPilot = require("Fight"), require("FightHud"), require("FightPilot")
local Kind, Panel = Engine.PointerKind, MavoGame.LogicModuleIndex

local function Pointer(node, kind, pixel)
  local event = Engine.PointerEvent()
  event.position = pixel or Engine.Vector2()
  Engine.Pointers.Run(node, kind, event)
end

-- Presses or releases a control, when that changes something.
local held = {}
local function Hold(name, control, isHeld, pixel)
  if (held[name] or false) ~= isHeld then Pointer(control.node, isHeld and Kind.Down or Kind.Up, pixel) end
  held[name] = isHeld
end

local function UseControls(screen, hero)
  local goal, press = FightPilot.Goal(hero), Engine.Vector2(200, 200)
  Hold("stick", screen.m_JoyStickMove, goal ~= nil, press)
  if goal then
    local way = (goal:GetPos() - hero:GetPos()):ToVector2().normalized
    Pointer(screen.m_JoyStickMove.node, Kind.Drag, press + way * 70)
  end
  Hold("shoot", screen.m_BtnShoot, FightPilot.MonsterInRange(hero) ~= nil)
  for _, head in pairs(screen.m_IconDic) do
    if held.shoot and head.UseSkillBtn.isInteractable then Pointer(head.UseSkillBtn.node, Kind.Click) end
  end
end

local shown = {}
local function Report(what, text)
  if shown[what] ~= text then print(what .. ": " .. text) end
  shown[what] = text
end

local function ReportBars()
  local monster = FightPilot.NearestMonster(MavoGame.CPlayerMgr.GetMaster())
  local view = monster and not monster:IsRealBoss() and monster:GetMtBase()
  if view and view.m_head then
    Report("head of monster " .. monster:GetUid(), string.format("%.0f%%", view.m_head.m_Slider.value * 100))
  end
  local tips = FightHud.tips.m_ui
  if tips.isShowBossHP then Report(tips.BossName.text, tips.HPText.text) end
end

-- The victory screen has a box to open, and a tap beside it leads out.
local function LeaveResult()
  local victory = MavoGame.LayoutMgr.Instance:GetLogicModule(Panel.eLM_PanelResult)
  local defeat = MavoGame.LayoutMgr.Instance:GetLogicModule(Panel.eLM_PanelResultFail)
  if victory:IsShow() then
    Report("result", "victory")
    Pointer(victory.m_View.OpenBox.node, Kind.Click)
    Pointer(victory.m_View.Mask, Kind.Click)
  elseif defeat:IsShow() then
    Report("result", "defeat")
    Pointer(defeat.m_View.BtnQuit.node, Kind.Click)
  end
end

table.insert(OnUpdate, function()
  if not FightHud.controls then return end
  local hero = MavoGame.CPlayerMgr.GetMaster()
  if not (hero and FightHud.controls:IsShow()) then return LeaveResult() end
  UseControls(FightHud.controls.m_ui, hero)
  ReportBars()
end)

Fight.PlayByHand(function(isWon)
  print(isWon and "won" or "lost")
  Engine.Application.Quit()
end)
