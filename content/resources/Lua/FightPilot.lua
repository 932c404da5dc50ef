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

function FightPilot.Stand(hero)
  if hero.m_beginMove then hero:SendMoveMessage(MavoGame.CmdFspLogicMove()) end
end

-- Reloads when the magazine is empty.
function FightPilot.Shoot(hero, monster)
  if not hero:IsCanDoAction() then return end
  if hero:GetBulletNum() < 1 then
    hero:PlayReloadBullet()
  elseif not hero:PlayPassiveSkill() and hero:IsSkillCDByIndex(SHOT) then
    hero:PlayerUseSkillByIndex(SHOT, monster)
  end
end

local function Attack(hero, monster)
  local canCast = hero:IsCanDoAction() and hero:GetEnergy() >= hero:GetEnergyMax() and hero:IsSkillCDByIndex(ENERGY_SKILL)
  if canCast then hero:PlayerUseSkillByIndex(ENERGY_SKILL, monster) else FightPilot.Shoot(hero, monster) end
end

-- Guards and other friends are monsters too.
function FightPilot.NearestMonster(hero)
  local nearest, shortest
  for _, monster in pairs(MavoGame.CMonsterMgr.GetMonstersDic()) do
    local distance = hero:GetPos():Distance(monster:GetPos())
    if not monster:IsDie() and hero:isEnemy(monster) and (not nearest or distance < shortest) then
      nearest, shortest = monster, distance
    end
  end
  return nearest, shortest
end

function FightPilot.MonsterInRange(hero)
  local monster, distance = FightPilot.NearestMonster(hero)
  return monster and distance <= SHOOTING_RANGE and monster or nil
end

local function ShownArea()
  for _, area in pairs(MavoGame.CMapAreaObjMgr.GetAreaObjDic()) do
    if area.IsShow then return area end
  end
end

-- Where the hero should walk: to a monster that is out of range, or to the marked area when there is no monster.
function FightPilot.Goal(hero)
  if FightPilot.MonsterInRange(hero) then return nil end
  return FightPilot.NearestMonster(hero) or ShownArea()
end

-- Once after each logic frame, or after the last of several.
function FightPilot.Steer(frame)
  local hero = MavoGame.CPlayerMgr.GetMaster()
  if not hero or hero:IsDie() then return end
  local goal, monster = FightPilot.Goal(hero), FightPilot.MonsterInRange(hero)
  if goal then return Walk(hero, goal, frame) end
  FightPilot.Stand(hero)
  if monster then Attack(hero, monster) end
end

return FightPilot
