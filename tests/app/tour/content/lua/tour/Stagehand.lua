-- Adds to the sample's scenes what richer games have in theirs. The random player calls these functions at any moment and
-- gives each a number, by which it chooses. `Close` takes away what would stay when the player goes home.
local Stagehand = {}

local SampleGuide, Windows = require("SampleGuide"), require("Windows")

local TRACKS, SOUNDS = { "BGM_TP_Loading", "long_track" }, { "Click_Common", "RPG_Lose", "snd_clickheroskill" }

local function Choose(list, number) return list[number % #list + 1] end

-- ---- Sounds and shakes ----

function Stagehand.PlayMusic(number)
  local track = Choose(TRACKS, number // 4)
  local ways = {
    function() SoundManager.PlayBG(track, number % 3) end,
    function() SoundManager.PlayBGAsync(track) end,
    function() SoundManager.Stop(track, number % 2) end,
    function() SoundManager.Play(Choose(SOUNDS, number // 8), number % 2 == 0, number % 3 == 0, 0.5) end,
  }
  Choose(ways, number)()
end

-- Windows by their roots, and the cameras of the map, of the city and of the fight.
function Stagehand.Shake(number)
  local seconds, strength = 0.1 + number % 20 / 10, Engine.Vector3(1, 1, 0) * (number % 7 / 2)
  for _, name in ipairs({ "Home_uiwindow", "Widgets_uiwindow", "HeroBattleMain_uiwindow", "Effects_uiwindow" }) do
    local window = Engine.Scene.Find(name)
    if window then MVUINew.DOShakePosition(seconds, strength * 20, 10, window) end
  end
  for _, name in ipairs({ "SampleWorldMap/camera", "SampleCity/camera" }) do
    local camera = Engine.Scene.Find(name)
    if camera then MVMapUtil.ShakeCamera(camera, seconds, strength, 10) end
  end
  local cameras = MavoGame.CameraMgr and MavoGame.CameraMgr.Instance
  if cameras and MavoGame.FGLua.IsRunning then cameras:ShakeCamera(seconds, strength, 10) end
end

-- ---- A list whose rows have effects ----

local list

function Stagehand.OpenList(number)
  if list and list.node and number % 3 > 0 then return list:PreviewIndex(number % 20, number % 2 == 0) end
  Stagehand.CloseList()
  list = Windows.Open("Effects", function() end):Find("list"):GetComponent("MVUIListView")
  list:AddItemsByIndexOneType("effect_row", true, 20 + number % 40, list:AddSetItemFunc(function(row, index)
    row.name = "[" .. index .. "]effect_row"
  end))
  list:UpdateView(true)
end

function Stagehand.CloseList()
  list = nil
  Windows.Close("Effects")
end

-- ---- Cutscenes, dialogues and guides ----

-- What the fight game shows over a stage has to go with it. Elsewhere it is a guide of the scripts, which they close.
function Stagehand.TellStory(number)
  if not MavoGame.FGLua.IsRunning then
    SampleGuide.Open({ buildings = number % 3 })
    return SampleGuide.Announce("建筑建造成功")
  end
  local ways = {
    function() MavoGame.TimelineManager.Instance:PlayTimeLine(1, function() end) end,
    function() MavoGame.ChatMgr.Instance:ShowChat(1, function() MavoGame.FGLua.PauseOrResume(false, false) end) end,
    function() MavoGame.GuideMgr.Instance:ShowGuideBtn(991, Engine.Vector2(number % 300, 0), 0, 0) end,
    function()
      MavoGame.FGLua.PauseOrResume(true, number % 2 == 0)
      MavoGame.GuideMgr.Instance:ShowForceGuide(Engine.Vector3(), "Tap here", function() end)
    end,
  }
  Choose(ways, number)()
end

-- ---- Failures ----

-- Standard functions, whose callbacks belong to the script that calls them.
local OWN = { [require] = true, [table.sort] = true, [string.gsub] = true, [pcall] = true }
local FRAME_HOOKS = { [Update] = true, [LateUpdate] = true, [FixedUpdate] = true }

-- The number says how many callbacks succeed before one fails. Those of every frame count only for some numbers, or it would
-- always be one of them.
function Stagehand.Fail(number)
  local left, countsFrames = number % 30, number % 5 == 0
  debug.sethook(function()
    local callback, caller = debug.getinfo(2, "Sf"), debug.getinfo(3, "Sf")
    if callback.what == "C" or callback.short_src == "question" or caller and (caller.what ~= "C" or OWN[caller.func]) then return end
    if callback.func == UnInitGame then return debug.sethook() end
    if not countsFrames and (FRAME_HOOKS[callback.func] or caller and caller.func == xpcall) then return end
    left = left - 1
    if left >= 0 then return end
    debug.sethook()
    error("a planned failure of the callback at " .. callback.short_src .. ":" .. callback.linedefined, 0)
  end, "c")
end

function Stagehand.Close()
  debug.sethook()
  SampleGuide.Close()
  Stagehand.CloseList()
  for _, names in ipairs({ TRACKS, SOUNDS }) do
    for _, name in ipairs(names) do SoundManager.Stop(name) end
  end
end

-- A reload ends the scripts, but not what they show.
local unInitGame = UnInitGame
function UnInitGame()
  Stagehand.Close()
  unInitGame()
end

return Stagehand
