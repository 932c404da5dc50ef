-- Opens a window over a blurred snapshot of what a camera shows.
local Backdrop = {}

local lastGrab = 0

-- The window stays hidden until the snapshot is taken, or it would be a part of it.
function Backdrop.Show(window, camera, onShown)
  lastGrab = lastGrab + 1
  PostProcessingManager.StartGrabKawasePic({ camera or Engine.Camera.Main() }, lastGrab, function()
    if not window:Find("blurred_backdrop") then
      ResMgr.LoadPrefab("UI/Prefab/blurred_backdrop", function(_, backdrop) backdrop.siblingIndex = 0 end, nil, window)
    end
    window:SetActive(true)
    if onShown then onShown() end
  end)
end

return Backdrop
