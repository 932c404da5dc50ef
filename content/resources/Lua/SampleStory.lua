-- The sample story and then the building tutorial, each with a skip button.
--
--   require("SampleStory").Open(function(path, isLast) print(path .. " is over") end)
local SampleStory = {}

require("DataDocm") -- has the skip button's label
local MainCamera, Messages = require("MainCamera"), require("Messages")
local json = require("rapidjson")

local GRAPHS = { "Story/StoryGraph", "Story/Tutorial" }
-- The tutorial's ground places the main camera within its rig, and its drags expect an orthographic one.
local CAMERA = { isOrthographic = true, orthographicSize = 5.4, background = Engine.Colour(0.55, 0.72, 0.88, 1) }

local playing, onGraphEnd -- the index of the graph, while the scene is open
local needsSkipButton, restoreCamera

local function Play(index)
  playing, needsSkipButton = index, true
  MVUtil.BroadcastMsgToNative("user:action_play_story_graph", GRAPHS[index])
end

local function OnGraphEnd(text)
  if not playing then return end
  local isLast = playing == #GRAPHS
  if not isLast then Play(playing + 1) end
  if onGraphEnd then onGraphEnd(json.decode(text).path, isLast) end
end

-- The player hides the button when a graph starts, which may be a frame after the request.
table.insert(OnLateUpdate, function()
  if not (needsSkipButton and StoryGameMgr.instance and StoryGameMgr.instance.curGraph) then return end
  needsSkipButton = false
  MVUtil.BroadcastMsgToNative("user:action_show_skip_story_btn", "")
end)

-- onEnd, which may be nil, gets the path of each graph that has ended or was skipped, and whether it was the last one.
function SampleStory.Open(onEnd)
  SampleStory.Close()
  onGraphEnd, restoreCamera = onEnd, MainCamera.Borrow(CAMERA)
  Messages.Listen("user:action_play_story_graph_complete", OnGraphEnd)
  Play(1)
end

function SampleStory.Close()
  StoryGameMgr.UnInit()
  if restoreCamera then restoreCamera() end
  playing, onGraphEnd, needsSkipButton, restoreCamera = nil, nil, false, nil
end

return SampleStory
