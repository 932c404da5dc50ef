-- A corner of the world map: a revealed province, the territories of two alliances and an army on patrol. A tap lifts the
-- fog around it. Places are cells, which are also the blocks of the territories.
local SampleWorldMap = {}

local DraggedCamera = require("DraggedCamera")

local NAME, MAP_ID, CELL, CAMERA_REACH = "SampleWorldMap", 1, 0.3, 5
local BLUE, RED = 7000000001, 7000000002
local ALLIANCES, COLOURS = { BLUE, RED }, { "#2060F0FF", "#E03028FF" }
local OCCUPIED, CROWDED = 2, 3 -- a display type, and a formation that turns with its army
local PATROL = { { 53, 39 }, { 60, 34 }, { 65, 39 } }
local map, move

local function Borders() return map:Find("borders"):GetComponent("AllianceTerritoryBorderGenerator") end

-- Rectangles are { alliance, min x, min y, max x, max y }.
local function SendBlocks(operation, sequence, rectangles, removedXs, removedYs)
  local xs, ys, owners, sequences, types = {}, {}, {}, {}, {}
  for _, rectangle in ipairs(rectangles) do
    for x = rectangle[2], rectangle[4] do
      for y = rectangle[3], rectangle[5] do
        local n = #xs + 1
        xs[n], ys[n], owners[n], sequences[n], types[n] = x, y, rectangle[1], sequence, OCCUPIED
      end
    end
  end
  local borders = Borders()
  borders[operation](borders, 0, 0, xs, ys, owners, sequences, types, ALLIANCES, COLOURS, removedXs, removedYs)
end

local function RaiseArmy()
  local slots = {}
  for n = 0, 8 do slots[n + 1] = Engine.Vector3((n % 3 - 1) * 0.22, 0, (n // 3 - 1) * 0.22) end
  move = ArmyMoveMgr.Instance():CreateArmyMove()
  move:SetSpeed(1.2)
  move:SetSoldierSpeed(1.2)
  move:AddLayoutFollowPoint(CROWDED, slots)
  move:SetCurLayout(CROWDED, CROWDED)
  move:InitSoldierData(#slots)
  local army = map:Find("army")
  army.localPosition = Engine.Vector3((PATROL[1][1] + 0.5) * CELL, 0, (PATROL[1][2] + 0.5) * CELL)
  for n, slot in ipairs(slots) do
    local soldier = Engine.Resources.Instantiate(map:Find("soldier"), map:Find("soldiers"))
    soldier:SetActive(true)
    local place = army.position + slot
    move:SetSoldierPos(n - 1, place.x, place.y, place.z)
    move:AddSoldierTrans(n - 1, soldier)
  end
end

local function Patrol(cells)
  SampleWorldMap.March(cells, function() Patrol({ cells[3], cells[2], cells[1] }) end)
end

function SampleWorldMap.Open()
  SampleWorldMap.Close()
  map = Engine.Resources.Instantiate(Engine.Resources.Load("UI/Scene/WorldMap/sample_map"))
  map.name = NAME
  local camera = map:Find("camera")
  URPBaseCamera.AddOverlayCamera(camera:GetComponent("Camera"))
  DraggedCamera.Attach(camera, CAMERA_REACH)
  local input = camera:GetComponent("SceneCamera")
  input.onClick = function()
    local place = input.lastWorldPosition - map.position
    SampleWorldMap.LiftFog(math.floor(place.x / CELL), math.floor(place.z / CELL))
  end

  map:Find("fog"):GetComponent("WorldMapFog"):SetProvinceVisible(MAP_ID, { 1 }, true)
  Borders().LineWidth = 0.09
  SendBlocks("SetData", 1, {
    { BLUE, 46, 35, 54, 41 }, { BLUE, 49, 42, 56, 45 }, { RED, 67, 38, 74, 44 }, { RED, 63, 42, 66, 46 },
  })
  RaiseArmy()
  Patrol(PATROL)
end

function SampleWorldMap.LiftFog(x, y)
  local xs, ys = {}, {}
  for dx = -4, 4 do
    for dy = -4, 4 do
      if dx * dx + dy * dy <= 20 then xs[#xs + 1], ys[#ys + 1] = x + dx, y + dy end
    end
  end
  map:Find("fog"):GetComponent("WorldMapFog"):SetGridXYListVisible(xs, ys, true)
end

-- As a server's next message would: red founds an outpost, and blue loses a block in its middle. The borders follow some
-- frames later.
function SampleWorldMap.ChangeBorders()
  SendBlocks("SetIncData", 2, { { RED, 66, 32, 68, 34 } }, { 52 }, { 43 })
end

function SampleWorldMap.LoopCount() return map:Find("borders/item_root").childCount end

-- The army stands on the first of the cells. onArrival may be nil.
function SampleWorldMap.March(cells, onArrival)
  local points, worldPoints, length = {}, {}, 0
  for n, cell in ipairs(cells) do
    points[n] = Engine.Vector3((cell[1] + 0.5) * CELL, 0, (cell[2] + 0.5) * CELL)
    worldPoints[n] = map.position + points[n]
    if n > 1 then length = length + Engine.Vector3.Distance(points[n - 1], points[n]) end
  end
  local path = map:Find("path_line"):GetComponent("RTSBattlePath")
  path:SetPathSegment(0.05)
  path:SetWayPoint(worldPoints)
  path:SetPathColor(Engine.Colour(1, 0.95, 0.6, 1))
  move:Init(60, path, 360, map:Find("army"), nil, map:Find("soldiers"), nil, nil, onArrival, nil)
  move:StartMove(1, worldPoints, points, length, 0)
end

-- By name, as a reload ends the scripts and the marches but keeps the nodes.
function SampleWorldMap.Close()
  if move then ArmyMoveMgr.Instance():RemoveArmyMove(move) end
  local open = Engine.Scene.Find(NAME)
  if open then Engine.Scene.DestroyNow(open) end
  map, move = nil, nil
end

return SampleWorldMap
