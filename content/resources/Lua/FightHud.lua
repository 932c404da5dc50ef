-- The scripts' side of the fight's HUD. It tells the panels what to show, notes what the player does with stick, buttons
-- and heads, and turns that into commands once for each logic frame.
local FightHud = {}

local FightPilot = require("FightPilot")

local Stick = MavoGame.eJoyStickEvent
local ONE = 65536 -- of the simulation's fixed-point numbers
local ENERGY_SKILL = 1 -- a slot of the skill bar

-- What the player wants. A flick of the stick and a tap on the shoot button are kept until a logic frame has seen them.
local direction, flick, isShooting, wasShootTapped, casts
local sentDirection

local function ForgetInput()
  direction, flick, sentDirection, isShooting, wasShootTapped, casts = nil, nil, nil, false, false, {}
end
ForgetInput()

local function PressShoot(isPressed)
  isShooting, wasShootTapped = isPressed, wasShootTapped or isPressed
  -- The start of a cutscene releases the button, too, and a released one is as large as one that is used.
  if FightHud.isSteered and FightHud.controls.m_ui then FightHud.controls.m_ui:SetBtnShootStatus(isPressed) end
end

-- The sample has nothing to pick up, use or hide behind.
local function HideUnusedControls(screen)
  screen:SetShootIcon(MavoGame.PanelBattleWeapon.Gun)
  for _, control in ipairs({ screen.m_BtnPocket, screen.m_BtnMoveMode, screen.m_BtnOperation, screen.m_JoyStickShoot,
                             screen._toggleRealtimeShadow }) do
    control.node.localScale = Engine.Vector3(0, 0, 0)
  end
  screen.m_CrossHair.localScale = Engine.Vector3(0, 0, 0)
end

-- A hero who plays by himself obeys neither the stick nor the buttons.
FightHud.isSteered = true
local function ShowUsedControls(screen)
  local size = FightHud.isSteered and 1 or 0
  for _, control in ipairs({ screen.m_JoyStickMove, screen.m_BtnShoot, screen.m_BtnAuto }) do
    control.node.localScale = Engine.Vector3(size, size, size)
  end
end

-- By their indexes, which are all 0 in a room, and then by their ids.
local function HeroesInOrder()
  local heroes = {}
  for _, hero in pairs(MavoGame.CPlayerMgr.GetAllPlayers()) do table.insert(heroes, hero) end
  local function IndexOf(hero) return hero:GetPropNum(MavoGame.CreatureProp.CREATURE_PROPID_INDEX) end
  table.sort(heroes, function(one, other)
    local index, otherIndex = IndexOf(one), IndexOf(other)
    if index ~= otherIndex then return index < otherIndex end
    return one:GetUid() < other:GetUid()
  end)
  return heroes
end

local function ShowHeroes()
  local controls, screen = FightHud.controls, FightHud.controls.m_ui
  if not screen then return end
  HideUnusedControls(screen)
  ShowUsedControls(screen)
  for slot, hero in ipairs(HeroesInOrder()) do
    screen:SetSkillIcon(slot - 1, hero:GetUid(), hero:GetHeroID())
    controls:RefreshPlayerHP(hero)
    controls:RefreshPlayerEnergy(hero)
  end
  controls:RefreshBulletNum(MavoGame.CPlayerMgr.GetMaster())
end

local function HeroOnMap()
  local hero = MavoGame.CPlayerMgr.GetMaster()
  if not hero then return Engine.Vector4() end
  local position, facing = hero:GetPos(), hero:GetDir()
  return Engine.Vector4(position.x / ONE, position.y / ONE, facing.x / ONE, facing.y / ONE)
end

local function MakeControls()
  local controls = MavoGame.BattleControlModule.CreateLogicModule()
  controls.UpdateSkillHandler, controls.GetMasterInfoHandler = ShowHeroes, HeroOnMap
  controls.GetSceneIdHandler = function() return MavoGame.FGLua.MapId end
  controls.UnInitHandler = ForgetInput
  controls.OnMoveEventHanlder = function(event, delta)
    local isPushed = event == Stick.Drag and (delta.x ~= 0 or delta.y ~= 0)
    direction = isPushed and MavoGame.Vector2d(delta.normalized) or nil
    flick = direction or flick
  end
  controls.OnClickShootHandler = function(event)
    if event == eDragEvent.Down or event == eDragEvent.Up then PressShoot(event == eDragEvent.Down) end
  end
  controls.OnClickHeroHead = function(uid) casts[uid] = true end
  return controls
end

-- Registers the HUD's modules and loads them hidden, so that they miss nothing of a stage's first frames.
function FightHud.Register(layout)
  FightHud.controls, FightHud.tips = MakeControls(), MavoGame.RotateTipModule.CreateLogicModule()
  FightHud.tips.CheckShowBossHP = function() return true end
  for _, module in ipairs({ FightHud.controls, FightHud.tips }) do
    layout:Register(module)
    module:SetVisible(false)
    module:LoadPrefab()
  end
end

-- What holds up the fight; nil when nothing does.
function FightHud.ShowNotice(text)
  local screen = FightHud.tips.m_ui
  if not screen then return end
  local notice = screen.node:Find("panel/dynamic/Notice")
  notice:SetActive(text ~= nil)
  notice:Find("text"):GetComponent("Text").text = text or ""
end

-- For a stage that is left before its end, when no result closes the panels.
function FightHud.Close()
  if not FightHud.controls then return end
  local screen = FightHud.controls.m_ui
  if screen then screen:ShowOperationUI(true) end -- it outlives the stage, and would start the next one without controls
  local Panel = MavoGame.LogicModuleIndex
  for _, panel in ipairs({ Panel.eLM_PanelJoyStick, Panel.eLM_PanelHead, Panel.eLM_PanelRotateTip }) do
    MavoGame.LayoutMgr.Instance:ClosePanel(panel)
  end
end

-- A hero drops a move or a stop that comes during a long action, so both are sent again until he obeys.
local function Move(hero)
  local wanted = direction or not hero.m_beginMove and flick
  flick = nil
  if not wanted then return FightPilot.Stand(hero) end
  if wanted == sentDirection and hero.m_beginMove then return end
  sentDirection = wanted
  hero:SendMoveMessage(MavoGame.CmdFspLogicMove(wanted, MavoGame.MoveEnum.eFront))
end

-- A cast waits until its hero is free. Tells whether it is over.
local function Cast(hero)
  if not hero or hero:IsDie() then return true end
  if not hero:IsCanDoAction() then return false end
  local monster = FightPilot.NearestMonster(hero)
  if monster then hero:PlayerUseSkillByIndex(ENERGY_SKILL, monster) end
  return true
end

-- Once after each logic frame, or after the last of several.
function FightHud.Steer(frame)
  local hero, screen = MavoGame.CPlayerMgr.GetMaster(), FightHud.controls and FightHud.controls.m_ui
  if not (hero and screen) then return end
  local isCasting = casts[hero:GetUid()]
  for uid in pairs(casts) do
    if Cast(MavoGame.CPlayerMgr.Get(uid)) then casts[uid] = nil end
  end
  if screen.isAutoPlay then
    direction, flick, isShooting = nil, nil, false -- hidden controls get no release
    return FightPilot.Steer(frame) -- the hero's own AI only walks where a stage's tables send it
  end
  if hero:IsDie() then return end
  Move(hero)
  local monster = FightPilot.MonsterInRange(hero)
  screen:SetBtnShootEnable(monster ~= nil)
  if monster and (isShooting or wasShootTapped) and not isCasting then FightPilot.Shoot(hero, monster) end
  if not monster or hero:IsCanDoAction() then wasShootTapped = false end
end

return FightHud
