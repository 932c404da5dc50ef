-- Plays the sample's cutscene over its scene. It stops for a line of dialogue, which this script taps away, and for a
-- guide, which closes by itself:
--
--   ./run --offline --script content/examples/fight_story.lua

local SCENE, CUTSCENE = 1, 1

local function TapDialogue()
  local panel = Engine.Scene.Find("panel_chat(Clone)")
  if not panel or not panel:Find("panel/dynamic/EndEffect").active then return end
  print(panel:Find("panel/dynamic/ChatText"):GetComponent("Text").text)
  MavoGame.ChatMgr.Instance:OnClickChatPanel()
end

local function Play()
  table.insert(OnUpdate, TapDialogue)
  MavoGame.TimelineManager.Instance:PlayTimeLine(CUTSCENE, function()
    print("the cutscene has ended")
    Engine.Application.Quit()
  end, false)
end

require("Fight").Prepare(function()
  MavoGame.TimelineManager.Instance:PreloadSubtitlePanel(function() MavoGame.SceneMgr.Instance:LoadScene(SCENE, Play, {}, {}) end)
end)
