-- Opens and closes the sample's windows. The native side has one callback for the taps on all of them; this module hands
-- each tap to its window's function.
--
--   Windows.Open("Shop", function(button, node) print(button) end)   -- a tap on the node "buy_btn" prints its name
local Windows = {}

local tapFunctions = {} -- by the window's name

local function OnTap(key, node)
  local name, button = key:match("^(.-):action_(.+)$")
  if tapFunctions[name] then tapFunctions[name](button, node) end
end

-- Returns the top node of the template "prefab/ui/ui_window/NAME_uiwindow", in front of the other windows.
function Windows.Open(name, onTap)
  MVUIManager.InitViewLayer({ "Closed", "Main", "Loading" })
  MVUIEvent.SetClickCallback(OnTap)
  tapFunctions[name] = onTap
  local window = MVUIManager.CreateWindow(name, true, nil, MVUIManager.GetViewLayerByName("Main"))
  -- Each has a range of depths of its own, or the effects of those behind would shine through.
  window:SetAutoDepth(1, 1000000)
  window.node:SetActive(true)
  return window.node
end

-- Destroys the window. One that is only hidden stays in the cache, also through a reload.
function Windows.Close(name)
  tapFunctions[name] = nil
  MVUIManager.RemoveWindow(name .. "_uiwindow")
end

function Windows.SetText(root, path, text) root:Find(path):GetComponent("Text").text = text end

return Windows
