-- Plays the sample story, the tutorial and the guide in place of a finger: every half second it taps what they wait for.
local StoryPilot = {}

local Pointers, Kind = Engine.Pointers, Engine.PointerKind

local PACE = 0.5
local TAPPED = { "Welcome(Clone)", "Choice(Clone)/knock", "Knock(Clone)", "Gate(Clone)", "Confirm(Clone)/buttons/confirm",
  "GuideDialog/panel/next" }
local idle -- seconds since the last tap; nil while the pilot is off

-- Buildings get their taps from the node that covers the screen.
local function TapHouse()
  local house = SLG_GameMgr.GetInstance():GetObjectById(1)
  if not house or house:GetComponent("SceneEventListener2").curOperation ~= OperationType["升级"] then return end
  local event, point = Engine.PointerEvent(), Engine.Camera.Main():WorldToScreen(house.position)
  event.position = Engine.Vector2(point.x, point.y)
  local touch = Engine.Scene.Find("touch_root/touch")
  Pointers.Run(touch, Kind.Down, event)
  Pointers.Run(touch, Kind.Up, event)
end

table.insert(OnUpdate, function(delta)
  idle = idle and idle + delta
  if not idle or idle < PACE then return end
  idle = 0
  for _, path in ipairs(TAPPED) do
    if Pointers.Run(Engine.Scene.Find(path), Kind.Click) then return end
  end
  TapHouse()
end)

function StoryPilot.Start() idle = 0 end
function StoryPilot.Stop() idle = nil end

return StoryPilot
