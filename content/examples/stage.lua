-- Loads a stage of the fight game, lets a unit strike on it, and gives everything back:
--
--   ./run --offline --script content/examples/stage.lua

local SCENE, KNIGHT, STRIKE, SPARKS = 1, 100001, 1, 1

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

local function Strike(entities, effects)
  local description = MavoGame.EntityBaseInfo()
  description.m_resID = KNIGHT
  description.m_vPos = Engine.Vector3(32, 0, 32)
  local handle = entities:CreateEntity(MavoGame.eEntityType.eBattleEntity, description)
  WaitUntil(function() return entities:GetEnity(handle):IsInited() end)

  local knight, hasStruck = entities:GetEnity(handle), false
  local sparks = effects:Create(SPARKS, knight, "r_attack01", function(effect)
    print(effect:GetObject().name .. " sits on " .. effect:GetObject().parent.name)
  end)
  knight:PlayAnima(STRIKE, function() hasStruck = true end)
  WaitUntil(function() return hasStruck and not effects:GetEffect(sparks) end)
  print("the strike has ended")
  entities:RemoveEntity(handle)
end

local function Play()
  -- The resource list and the shaders are loaded while the scripts start.
  WaitUntil(function() return MavoGame.ShaderMgr.Instance:GetShader(MavoGame.eShaderRes.eUIMatAnim) end)
  local scenes = MavoGame.SceneMgr.Instance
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
