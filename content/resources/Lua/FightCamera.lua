-- Aims the fight game's camera. The rig rests at the origin, inside the arena's wall, until a script poses it.
--
-- The sample looks down from behind. "CameraUseAnimator" in FirstScene.template leaves that pose alone; without it, shooting
-- would bring the camera to the hero's shoulder.
local FightCamera = {}

local MainCamera = require("MainCamera")

local BEHIND_AND_ABOVE = Engine.Vector3(0, 14, -13)
local LENS = { isOrthographic = false, fieldOfView = 50, background = Engine.Colour(0.6, 0.7, 0.8, 1) }
local returnCamera -- while it is aimed

local function PutAtRest(node) node.localPosition, node.localEuler = Engine.Vector3(0, 0, 0), Engine.Vector3(0, 0, 0) end

-- `offset` is the camera's place as seen from the point.
function FightCamera.LookAt(point, offset)
  local camera = MavoGame.CameraMgr.Instance
  if not camera.m_cam then return end
  returnCamera = returnCamera or MainCamera.Borrow(LENS)
  camera:SetCameraPos(point, offset or BEHIND_AND_ABOVE)
end

function FightCamera.FollowHero()
  local camera = MavoGame.CameraMgr and MavoGame.CameraMgr.Instance
  if not camera then return end -- a program without views
  FightCamera.LookAt(camera:GetViewPos())
  camera:SwitchCamera(false)
  camera:LockPlayer()
end

-- The other modes of the game share the rig, and expect it at rest. The fight game moves it by itself, too.
function FightCamera.PutRigAtRest()
  local camera = MavoGame.CameraMgr and MavoGame.CameraMgr.Instance
  if not (camera and camera.m_CameraRoot) then return end
  camera:StopAllTween()
  camera:InitCamera(nil)
  PutAtRest(camera.m_CameraRoot)
  PutAtRest(camera.m_CameraParentTrans)
end

function FightCamera.Release()
  if not returnCamera then return end
  FightCamera.PutRigAtRest()
  returnCamera()
  returnCamera = nil
end

return FightCamera
