-- Lets drags move a camera over the ground, so that the point under the finger stays there.
local DraggedCamera = {}

-- The node has a Camera and a SceneCamera. It stays within `reach` of where it is now, along x and z.
function DraggedCamera.Attach(node, reach)
  local camera, input, rest = node:GetComponent("Camera"), node:GetComponent("SceneCamera"), node.position

  -- Nil in the sky.
  local function GroundAt(pixel)
    local ray = camera:ScreenRay(Engine.Vector3(pixel.x, pixel.y, 0))
    return ray.direction.y < 0 and ray.origin - ray.direction * (ray.origin.y / ray.direction.y)
  end
  local function Near(value, middle) return math.max(middle - reach, math.min(middle + reach, value)) end

  input.onDrag = function(_, delta)
    local finger = input.currentTouch.pos
    local from, to = GroundAt(finger - delta), GroundAt(finger)
    if not (from and to) then return end
    local place = node.position + from - to
    node.position = Engine.Vector3(Near(place.x, rest.x), rest.y, Near(place.z, rest.z))
  end
end

return DraggedCamera
