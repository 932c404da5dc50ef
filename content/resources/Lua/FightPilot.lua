-- Plays the local hero of the sample stage: walks to the marked area, then shoots the nearest monster. It only reads the
-- stage and sends commands, so it is as good in a room as solo.
local FightPilot = {}

local ONE = 65536 -- of the simulation's fixed-point numbers
local SHOOTING_RANGE = 16 * ONE
local SHOT, ENERGY_SKILL = 0, 1 -- slots of the skill bar
local FRAMES_BETWEEN_MOVES = 4

local function Walk(hero, goal, frame)
  if frame % FRAMES_BETWEEN_MOVES ~= 0 and hero.m_beginMove then return end
  local direction = goal:GetPos() - hero:GetPos()
  direction:Normalize()
  hero:SendMoveMessage(MavoGame.CmdFspLogicMove(direction, MavoGame.MoveEnum.eFront))
end

local function Stand(hero)
  if hero.m_beginMove then hero:SendMoveMessage(MavoGame.CmdFspLogicMove()) end
end

local function Attack(hero, monster)
  if not hero:IsCanDoAction() then return end
  if hero:GetEnergy() >= hero:GetEnergyMax() and hero:IsSkillCDByIndex(ENERGY_SKILL) then
    hero:PlayerUseSkillByIndex(ENERGY_SKILL, monster)
  elseif hero:GetBulletNum() < 1 then
    hero:PlayReloadBullet()
  elseif not hero:PlayPassiveSkill() and hero:IsSkillCDByIndex(SHOT) then
    hero:PlayerUseSkillByIndex(SHOT, monster)
  end
end

local function NearestMonster(hero)
  local nearest, shortest
  for _, monster in pairs(MavoGame.CMonsterMgr.GetMonstersDic()) do
    local distance = hero:GetPos():Distance(monster:GetPos())
    if not monster:IsDie() and (not nearest or distance < shortest) then
      nearest, shortest = monster, distance
    end
  end
  return nearest, shortest
end

local function ShownArea()
  for _, area in pairs(MavoGame.CMapAreaObjMgr.GetAreaObjDic()) do
    if area.IsShow then return area end
  end
end

-- Once after each logic frame, or after the last of several.
function FightPilot.Steer(frame)
  local hero = MavoGame.CPlayerMgr.GetMaster()
  if not hero or hero:IsDie() then return end
  local monster, distance = NearestMonster(hero)
  local goal = monster and distance > SHOOTING_RANGE and monster or not monster and ShownArea()
  if goal then return Walk(hero, goal, frame) end
  Stand(hero)
  if monster then Attack(hero, monster) end
end

return FightPilot
