-- A city of 24 x 24 cells with a farm and a sawmill. A tap on a building sends the worker there, and a drag moves
-- the camera.
local SampleCity = {}

local DraggedCamera = require("DraggedCamera")
local json = require("rapidjson")

local NAME, SIZE, CELL, CAMERA_REACH = "SampleCity", 24, 0.5, 5
local BUILDINGS = { farm = { x = 3, y = 14 }, sawmill = { x = 16, y = 15 } } -- the first of their 4 x 4 cells
local city, worker

local function IdOf(x, y) return x * 10000 + y end -- the same ids as those of the edit cells

local function FootprintOf(building)
  local ids = {}
  for index = 0, 15 do ids[index + 1] = IdOf(building.x + index // 4, building.y + index % 4) end
  return ids
end

local function Tell(action, order, message)
  message.str = json.encode(order)
  MVUtil.BroadcastMsgToNativeWithParam("MainCityNpc:" .. action, message)
end

local function LayGrid()
  local isWall = {}
  for _, building in pairs(BUILDINGS) do
    for _, id in ipairs(FootprintOf(building)) do isWall[id] = true end
  end

  local ids, xs, ys, worldXs, worldZs, canWalk, needBlock = {}, {}, {}, {}, {}, {}, {}
  for n = 1, SIZE * SIZE do
    local x, y = (n - 1) // SIZE, (n - 1) % SIZE
    ids[n], xs[n], ys[n], worldXs[n], worldZs[n] = IdOf(x, y), x, y, (x + 0.5) * CELL, (y + 0.5) * CELL
    canWalk[n], needBlock[n] = isWall[ids[n]] and 0 or 1, 0
  end
  MVUtil.InitGridBasicInfoNew(SIZE, ids, xs, ys, worldXs, worldZs, canWalk, needBlock)

  CityCellMgr.Instatnce:Init(SIZE, SIZE)
  CityCellMgr.Instatnce:UpdateEditCell(false, {}, isWall)
end

local function MakeFigure(name)
  local figure = Engine.Resources.Instantiate(city:Find(name), city:Find("walkers"))
  figure:SetActive(true)
  return figure
end

local function Populate()
  for _, x in ipairs({ 8, 12, 20 }) do
    local stroll = { ori_id = IdOf(x, 8), speed = 0.6, ignore_diagonal = 0, standby_interval = 1.5 }
    Tell("action_add_random_npc", stroll, { trans = MakeFigure("figure") })
  end

  worker = MakeFigure("worker")
  local work = { ori_id = IdOf(2, 2), speed = 1, ignore_diagonal = 0, standby_interval = 2, not_loaf = true }
  Tell("action_add_worker", work, { trans = worker, path_trans = city:Find("path_line") })

  local people = { scene_id = 1, people_num = 4, build_pos_list = { 101, 102 } }
  MVUtil.BroadcastMsgToNative("MainCityPeople:action_scene_info", json.encode(people))
end

-- onArrival, which may be nil, gets the name of the tapped building when the worker is there.
function SampleCity.Open(onArrival)
  SampleCity.Close()
  city = Engine.Resources.Instantiate(Engine.Resources.Load("UI/Scene/MainCity/sample_city"))
  city.name = NAME
  local camera = city:Find("camera")
  URPBaseCamera.AddOverlayCamera(camera:GetComponent("Camera"))
  DraggedCamera.Attach(camera, CAMERA_REACH)
  camera:GetComponent("SceneCamera").onClick = function(node)
    local name = node.name
    if not BUILDINGS[name] then return MVUtil.BroadcastMsgToNative("MainCityPeople:action_click", name) end
    SampleCity.SendWorker(name, onArrival and function() onArrival(name) end)
  end
  city:AddComponent("NpcMgr"):AddListener()
  LayGrid()
  Populate()
end

-- onArrival, which may be nil, gets the cell where the worker stops.
function SampleCity.SendWorker(name, onArrival)
  local building = BUILDINGS[name]
  local run = { grid = IdOf(building.x + 1, building.y + 1), grid_list = FootprintOf(building), speed = 2.5, ignore_diagonal = 0 }
  Tell("action_worker_run", run, { trans = worker, callback = onArrival })
end

-- By name, as a reload ends the scripts but keeps their nodes.
function SampleCity.Close()
  local open = Engine.Scene.Find(NAME)
  if open then Engine.Scene.DestroyNow(open) end
  city, worker = nil, nil
end

return SampleCity
