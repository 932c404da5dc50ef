-- Lends the main camera, which all scenes share, to one of them.
local MainCamera = {}

local DESIGN_ASPECT = 16 / 9
local orthographicSize -- of the borrowed camera on a screen of that shape

-- A squarer screen shows the same width, and more above and below.
local function KeepWidth()
  if not orthographicSize then return end
  local aspect = Engine.Screen.width / Engine.Screen.height
  URPBaseCamera.GetInstance():GetCamera().orthographicSize = orthographicSize * math.max(1, DESIGN_ASPECT / aspect)
end
table.insert(OnUpdate, KeepWidth)

-- Gives the camera these properties and puts it at the origin of its rig. Returns the function that gives it back.
function MainCamera.Borrow(properties)
  local camera = URPBaseCamera.GetInstance():GetCamera()
  local saved = {}
  local function Override(object, values)
    for name, value in pairs(values) do
      table.insert(saved, { object = object, name = name, value = object[name] })
      object[name] = value
    end
  end
  local atOrigin = { localPosition = Engine.Vector3(0, 0, 0), localEuler = Engine.Vector3(0, 0, 0) }
  Override(camera, properties)
  Override(camera.node, atOrigin)
  Override(camera.node.parent, atOrigin)
  orthographicSize = properties.orthographicSize
  KeepWidth()
  return function()
    orthographicSize = nil
    for _, entry in ipairs(saved) do entry.object[entry.name] = entry.value end
  end
end

return MainCamera
