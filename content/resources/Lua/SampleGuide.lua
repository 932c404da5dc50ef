-- The scripts' side of guides: it answers the trees' questions, runs the guide that an action triggers, and shows its
-- dialogues. A trigger's name is the name of its guide's tree.
--
--   SampleGuide.Open({ buildings = 2 })
--   SampleGuide.Announce("建筑建造成功")
local SampleGuide = {}

require("DataDocm")
local Config = BTGuide.Editor.Config

local DIALOG = "GuideDialog"
local game, triggers, guide -- the guide that runs
local done = {}

local function Holds(condition)
  local isBuildingCount = Config.ConditionType(condition.Type) == Config.ConditionType["拥有建筑数量大于等于"]
  return (isBuildingCount and game.buildings >= tonumber(condition.Num)) ~= condition.Reverse
end

local function Find(tasks, matches)
  for _, task in pairs(tasks) do
    if matches(task) then return task end
  end
end

-- By name, as a reload ends the scripts but keeps their nodes.
local function CloseDialog()
  local dialog = Engine.Scene.Find(DIALOG)
  if dialog then Engine.Scene.Destroy(dialog) end
end

local function ShowStep(id)
  local step = Find(guide:GetGuidePlots(), function(plot) return plot.number == id end)
  local dialog = Engine.Resources.Instantiate(Engine.Resources.Load("Guide/Dialog"))
  dialog.name = DIALOG
  local words = DataDocm.GetFieldCustom("doc_guider", tonumber(step.Dialog.Descriptions[0]), "content")
  dialog:Find("panel/words"):GetComponent("Text").text = words
  dialog:Find("panel/next"):GetComponent("Button").clicked:Add(function() step:FinishPlot(true) end)
  if game.onStep then game.onStep(step) end
end

local function StartGuide(id)
  if guide then return end
  local trigger = Find(triggers:GetTriggerGuides(), function(task) return task.GuideId == id end)
  guide = Engine.Resources.Load("Guide/" .. trigger.friendlyName)
  guide:AddBehaviorEnd(function(tree)
    Engine.Scene.Destroy(tree)
    done[id], guide = true, nil
    if game.onEnd then game.onEnd(id) end
  end)
end

table.insert(OnUpdate, function()
  if guide then guide:Tick() end
end)

-- `state` has the number of `buildings`, and may have the functions `onStep(step)` and `onEnd(guideId)`.
function SampleGuide.Open(state)
  SampleGuide.Close()
  game, done, triggers = state, {}, Engine.Resources.Load("Guide/Triggers")
  BTGuide.TriggerGuide.OnCheck = function(id) return done[id] == true end
  BTGuide.TriggerGuide.OnStartGuide = StartGuide
  BTGuide.TriggerConditionInScene.OnCheck = function(scene) return Config.SceneType(scene) == Config.SceneType["主场景"] end
  BTGuide.TriggerCondition.OnCheck, BTGuide.PlotCondition.OnCheck = Holds, Holds
  BTGuide.Plot.SetEvent(ShowStep, CloseDialog)
end

-- The action is the name of a member of ActionType.
function SampleGuide.Announce(action)
  BTGuide.TriggerActionSelector.ActionType = Config.ActionType[action]
  triggers:Tick()
end

function SampleGuide.Close()
  Engine.Scene.DestroyNow(guide)
  Engine.Scene.DestroyNow(triggers)
  CloseDialog()
  game, triggers, guide = nil, nil, nil
end

return SampleGuide
