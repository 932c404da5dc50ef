-- Loads a stage of the fight game, lets a unit strike on it, and gives everything back:
--
--   ./run --offline --script content/examples/stage.lua
--
-- With `--step 0.02 --frames 150 --screenshot stage.png` it stops while the units are there.

local SCENE, KNIGHT, WOLF, STRIKE, SPARKS = 1, 100001, 100003, 1, 1
local FRAMES_ON_VIEW = 120

local function WaitUntil(condition)
  while not condition() do coroutine.yield() end
end

local function LoadScene(scenes)
  local shown
  scenes:LoadScene(SCENE, nil, {}, {})
  WaitUntil(function()
    local progress = string.format("progress %.2f", scenes:GetMapLoadProcess().fPercent)
    if progress ~= shown then print(progress) end
    shown = progress
    return scenes:IsLoaded()
  end)
end

local function PlaceUnit(entities, resId, z, facing)
  local description = MavoGame.EntityBaseInfo()
  description.m_resID = resId
  description.m_vPos, description.m_vRotate = Engine.Vector3(32, 0, z), Engine.Vector3(0, facing, 0)
  local handle = entities:CreateEntity(MavoGame.eEntityType.eBattleEntity, description)
  WaitUntil(function() return entities:GetEnity(handle):IsInited() end)
  return handle
end

local function Strike(entities, effects)
  local foe = PlaceUnit(entities, WOLF, 33.3, 180)
  local handle = PlaceUnit(entities, KNIGHT, 31, 0)
  local knight, hasStruck = entities:GetEnity(handle), false
  local sparks = effects:Create(SPARKS, knight, "r_attack01", function(effect)
    print(effect:GetObject().name .. " sits on " .. effect:GetObject().parent.name)
  end)
  knight:PlayAnima(STRIKE, function() hasStruck = true end)
  WaitUntil(function() return hasStruck and not effects:GetEffect(sparks) end)
  print("the strike has ended")
  for _ = 1, FRAMES_ON_VIEW do coroutine.yield() end
  entities:RemoveEntity(handle)
  entities:RemoveEntity(foe)
end

local function Play()
  -- The resource list and the shaders are loaded while the scripts start.
  WaitUntil(function() return MavoGame.ShaderMgr.Instance:GetShader(MavoGame.eShaderRes.eUIMatAnim) end)
  local scenes = MavoGame.SceneMgr.Instance
  require("FightCamera").LookAt(Engine.Vector3(32, 1, 32), Engine.Vector3(7, 3, 1))
  LoadScene(scenes)
  Strike(MavoGame.EntityMgr.Instance, MavoGame.CEffectMgr.Instance)

  scenes:UnLoadScene(true)
  WaitUntil(function() return MavoGame.ResourceFactory.Instance:GetUnLoadResource() == "" end)
  for _, bundle in ipairs(Engine.Bundle.All()) do print("still open: " .. bundle.name) end
end

local play = coroutine.create(Play)
table.insert(OnUpdate, function()
  if coroutine.status(play) == "dead" then return Engine.Application.Quit() end
  assert(coroutine.resume(play))
end)
