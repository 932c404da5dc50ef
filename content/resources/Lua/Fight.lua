-- The scripts' side of the fight game: it starts stages, answers the client's calls and hears how a stage has ended.
--
--   require("Fight").PlaySolo(print)
local Fight = {}

require("DataDocm")
local FightCamera = require("FightCamera")
local FightHud = require("FightHud")
local FightPanels = require("FightPanels")
local FightPilot = require("FightPilot")

local FGLua, Event = MavoGame.FGLua, MavoGame.FG_GameEvent
local server = MavoGame.GameServerManager.Instance

local SAMPLE_MAP, SOLO_ACTOR = 1, 1
local START_RECORD, ROOM_OPENED, ROOM_JOINED = 6, 16, 17 -- message ids
local DEFAULT_HEROES = { { HeroId = 1, Level = 1, StarNum = 0 }, { HeroId = 2, Level = 1, StarNum = 0 } }

-- What is being played: `done` hears the result, `steer` plays the local hero, `isRoom` says how. With
-- `showsResult` a result screen comes first, and `isWon` waits for the player to leave it.
local play
local steeredFrame
local waiting = {}

-- A room that ends without a result has a reason.
local function Finish(isWon, reason)
  local finished = play
  play = nil
  if finished and finished.done then finished.done(isWon, reason) end
end

local function OnGameOver(isWon)
  if not (play and play.showsResult) then return Finish(isWon) end
  play.isWon, play.steer = isWon, nil
  local layout = MavoGame.LayoutMgr.Instance
  if isWon then layout:OnGameFinish() else layout:OpenPanel(MavoGame.LogicModuleIndex.eLM_PanelResultFail) end
end

-- What a player in a room waits for beside his own loading. Only the connection can hold up a fight that has begun: the
-- server's frames go on without the other players.
local function AwaitedInRoom()
  if not (play and play.isRoom and play.isWon == nil) then return nil end
  if not server.IsRunning then return "Waiting for the other players" end
  if not MavoGame.SceneMgr.Instance:IsLoaded() then return nil end
  if MavoGame.BattleNetRunTime.Instance:IsInterrupted() then return "The connection is lost. Trying again ..." end
  return not server.Context.isBeignControl and "Waiting for the other players" or nil
end

local function HideLoadingScreen()
  local loadingScreen = MavoGame.Client.Inst().m_uiResInit
  if loadingScreen then loadingScreen:ShowPanel(false) end -- a program without screens has none
end

-- A frame later, because the defeat screen shows the loading screen after it has left the map.
local function AfterResult(left)
  table.insert(waiting, function()
    HideLoadingScreen()
    if left.done then left.done(left.isWon) end
  end)
end

local function ActorId() return MavoGame.CMasterData.Instance:GetPropNum(MavoGame.CreatureProp.CREATURE_PROPID_ACTORID) end
-- Takes the server's number of a player as well, which is negative here above 2,147,483,647.
local function SetActorId(id)
  id = (id + 0x80000000 & 0xFFFFFFFF) - 0x80000000
  MavoGame.CMasterData.Instance:SetPropNum(MavoGame.CreatureProp.CREATURE_PROPID_ACTORID, id)
end

-- Without a stage, the story that waits for its end goes on as after a lost fight.
local function ReleaseStory() MavoGame.FG_EventSystemMgr.Instance:DispatchEvent(Event.GameOver, false) end

-- The views and screens read the stage from these flags.
local function NoteStage()
  local param = server.Context.param
  FGLua.MapId, FGLua.NormalId, FGLua.bPve = param.mapId, param.bAidifficult, server.m_bPve
  FGLua.IsRunning, FGLua.IsPause, FGLua.CurrentFrameIndex = server.IsRunning, false, 0
  steeredFrame = 0
  FightHud.isSteered = play ~= nil and play.steer == FightHud.Steer
  if server.IsRunning then return end
  HideLoadingScreen() -- nothing is coming: the map doesn't exist, say
  if play and play.isFromStory then ReleaseStory() else Finish(false) end
end

local function HeroesOf(start)
  local given, heroes = start.m_HeroPara, {}
  for index = 0, given and given.Count - 1 or -1 do table.insert(heroes, given[index]) end
  return #heroes > 0 and heroes or DEFAULT_HEROES
end

local function ShowLoadingScreen(mapId)
  local loadingScreen = MavoGame.Client.Inst().m_uiResInit
  if not loadingScreen then return end -- a program without screens
  loadingScreen:SetMapId(mapId)
  loadingScreen:ShowPanel(true)
end

-- A solo stage, whose first hero is the player's.
local function StartSolo(start)
  if ActorId() == 0 then SetActorId(SOLO_ACTOR) end
  local players = {}
  for index, hero in ipairs(HeroesOf(start)) do
    local player = MavoGame.PlayerData()
    player.userId, player.mIndex, player.bRobot = ActorId() + index - 1, index - 1, index > 1
    player.occ, player.curLevel, player.starNum, player.skillLv = hero.HeroId, hero.Level, hero.StarNum, hero.SkillLv or {}
    players[index] = player
  end
  local record = MavoGame.PVPStartParam()
  local mapId = start.m_sceneId > 0 and start.m_sceneId or SAMPLE_MAP -- the entry menu names none
  if play.steer == FightHud.Steer then ShowLoadingScreen(mapId) end
  record.gameParam.mapId, record.gameParam.randSeed, record.gameParam.bAidifficult = mapId, 1, 1
  record.players, record.playerCount = players, #players
  server:SetGameInitState(0)
  server:Start(record)
  NoteStage()
end

local function Send(class, fields)
  local message = class()
  for name, value in pairs(fields) do message[name] = value end
  MavoGame.BattleNetRunTime.Instance:SendMessage(message)
end

local function Join(roomId)
  Fight.roomId = roomId
  Send(MavoGame.FspGameJoinRoom, { m_roomId = roomId, m_userId = ActorId() })
end

-- Without an answer of the server, or without its frames. A room that it has ended before is won, and stays so: `done`
-- hears that when the player leaves the victory screen.
local function LoseRoom(reason)
  MavoGame.BattleNetRunTime.Instance:Stop()
  HideLoadingScreen()
  local isWon, layout = server.IsEndedByServer, MavoGame.LayoutMgr and MavoGame.LayoutMgr.Instance
  if not (isWon and layout) then return Finish(isWon, not isWon and reason or nil) end
  play.isWon = true
  local victory = layout:GetLogicModule(MavoGame.LogicModuleIndex.eLM_PanelResult)
  if not (victory and victory:IsShow()) then layout:OnGameFinish() end -- it comes with the server's frames, if at all
end

local function OnLobbyMessage(message)
  local id = message:GetMsgId()
  if id == START_RECORD then return NoteStage() end
  if not (play and play.isRoom and play.isWon == nil) then return end
  if id == ROOM_OPENED then Join(message.m_roomId) end
  if id ~= ROOM_JOINED then return end
  -- Also when the server has given up or forgotten the room. Players above 2,147,483,647 have negative numbers here.
  if message.m_userId == 0 or message.m_userId < 0 and message.m_userId ~= ActorId() then
    return LoseRoom("The room is closed")
  end
  Fight.roomId = message.m_roomId
  Send(MavoGame.FspPlayerReady, { nActorDBID = ActorId() })
end

-- A room waits for a player who has lost his connection; its lobby doesn't.
local function WatchConnection()
  local connection = MavoGame.BattleNetRunTime.Instance
  local isLost = connection:GetState() == MavoGame.BattleNetRunTime.NetState.ConnFail
  if connection:HasGivenUp() or isLost and not server.IsRunning then return LoseRoom("The connection is lost") end
  if isLost then connection:AutoConnect() end
end

-- What the client calls.
FGCSharpCallLua = {}

function FGCSharpCallLua.FixedUpdate()
  if play and play.isRoom and play.isWon == nil then WatchConnection() end
  if not (play and play.steer and server.IsRunning and server.Context.isBeignControl) then return end
  if steeredFrame ~= FGLua.CurrentFrameIndex then play.steer(FGLua.CurrentFrameIndex) end
  steeredFrame = FGLua.CurrentFrameIndex
end

function FGCSharpCallLua.PauseOrResume(isPause, isForce)
  FGLua.IsPause = isPause
  server:PauseOrResume(isPause, isForce)
end

function FGCSharpCallLua.ForceLeaveMapDestroy(_, needSwitchGame)
  -- When the server has ended a room, the victory screen leaves a stage that has no result.
  if play and play.isRoom and needSwitchGame and play.isWon == nil then play.isWon = true end
  if play and play.isWon ~= nil then AfterResult(play) end
  local isOfStory = play and play.isFromStory
  play = nil
  MavoGame.BattleNetRunTime.Instance:Stop()
  MavoGame.CMapMgr.Destroy()
  FGLua.IsRunning = false
  FGLua.OnBattleEnd()
  FightHud.Close()
  FightCamera.Release()
  if needSwitchGame then MavoGame.CGlobalCommonMgr.SwitchGameScene(true, -1) end
  if isOfStory then ReleaseStory() end
end

function FGCSharpCallLua.EnterFightGame() FightCamera.FollowHero() end
function FGCSharpCallLua.BeginShot() MavoGame.GameShotMgr.Instance:BeginShot() end
function FGCSharpCallLua.CurShotsOver() return not server.IsRunning or MavoGame.GameShotMgr.Instance.CurShotsOver end

function FGCSharpCallLua.StartGame()
  local start = MavoGame.StartGamePara(MavoGame.Client.Inst().m_DefaultStageId, nil)
  MavoGame.FG_EventSystemMgr.Instance:DispatchEvent(Event.StartGame, start)
end

local function IsLoaded()
  local client = MavoGame.Client.Inst()
  return client and client.m_gameinit and not MavoGame.ClientInit.isFirstLoading
end

local isInstalled = false
local function Install()
  if isInstalled then return end
  isInstalled = true
  FGLua.Init()
  local layout = MavoGame.LayoutMgr and MavoGame.LayoutMgr.Instance -- a program without screens has none
  if layout then
    FightPanels.Register(layout, AwaitedInRoom)
    FightHud.Register(layout)
  end
  MavoGame.BattleNetRunTime.Instance.OnLobbyMessage:Add(OnLobbyMessage)
  server.OnFrameDone:Add(function(frame) FGLua.CurrentFrameIndex = frame end)
end

local needsPicture = false
table.insert(OnUpdate, function()
  while #waiting > 0 and IsLoaded() do Fight.Prepare(table.remove(waiting, 1)) end
  if not (needsPicture and IsLoaded()) then return end
  needsPicture = false
  local loadingScreen = MavoGame.Client.Inst().m_uiResInit
  if loadingScreen then loadingScreen:SetBG(SAMPLE_MAP) end
end)

-- Fetches the picture of the loading screen ahead, or the first fight would show the screen without it.
function Fight.FetchPicture() needsPicture = true end

-- Calls back when the fight mode has loaded, at once if it has. It starts nothing.
function Fight.Prepare(done)
  if not IsLoaded() then return table.insert(waiting, done or function() end) end
  Install()
  if done then done() end
end

-- Before any story listens, so that it goes on when its stage has been left.
MavoGame.FG_EventSystemMgr.Instance:AddListener(Event.GameOver, function(isWon) OnGameOver(isWon ~= false) end)

-- A stage that a story or a panel starts is played by hand, and left at its end.
local lastStart
MavoGame.FG_EventSystemMgr.Instance:AddListener(Event.StartGame, function(start)
  local isFromStory = math.type(start) ~= nil -- story graphs send the map's id alone
  if isFromStory then start = MavoGame.StartGamePara(start, nil) end
  lastStart = start
  Fight.Prepare(function()
    if lastStart ~= start then return end -- left before the mode had loaded
    if not play or play.hasStarted then play = { steer = FightHud.Steer, done = function() Fight.Leave() end } end
    play.hasStarted, play.isFromStory = true, isFromStory
    StartSolo(start)
  end)
end)

-- A story that is skipped or replaced takes its stage along.
MavoGame.FG_EventSystemMgr.Instance:AddListener(Event.ExitFightGame, function()
  lastStart = nil
  if not (play and play.isFromStory) then return end
  play.isFromStory = false
  Fight.Leave()
end)

-- Both steer the local hero, and tell `done` whether the stage was won.
function Fight.PlaySolo(done)
  Fight.Prepare(function()
    FGCSharpCallLua.ForceLeaveMapDestroy(true, false)
    play = { done = done, steer = FightPilot.Steer }
    MavoGame.FG_EventSystemMgr.Instance:DispatchEvent(Event.StartGame, MavoGame.StartGamePara(SAMPLE_MAP, nil))
  end)
end

-- The player steers with the HUD. `done` hears the result when he has left the result screen.
function Fight.PlayByHand(done)
  Fight.Prepare(function()
    FGCSharpCallLua.ForceLeaveMapDestroy(true, false)
    play = { done = done, steer = FightHud.Steer, showsResult = true }
    MavoGame.FG_EventSystemMgr.Instance:DispatchEvent(Event.StartGame, MavoGame.StartGamePara(SAMPLE_MAP, nil))
  end)
end

local function ClosePanels()
  local layout, Panel = MavoGame.LayoutMgr and MavoGame.LayoutMgr.Instance, MavoGame.LogicModuleIndex
  if not layout then return end -- a program without screens
  layout:CloseAllWidget(Panel.eLM_None)
  -- That passes over a panel that is still loading, which would then appear.
  for _, panel in ipairs({ Panel.eLM_PanelResult, Panel.eLM_PanelResultFail }) do layout:ClosePanel(panel) end
  HideLoadingScreen()
end

-- Gives up the stage at any moment. Its `done` is not called.
function Fight.Leave()
  local isOfStory = play and play.isFromStory
  play, waiting = nil, {}
  FGCSharpCallLua.ForceLeaveMapDestroy(true, false)
  FightCamera.PutRigAtRest() -- also when the stage has not begun
  ClosePanels()
  if isOfStory then ReleaseStory() end
end

-- Room 0 opens one. Its id, which the other players need, is then in Fight.roomId. Without a room, the player joins one
-- that waits for players, or a new one. `done` also hears why a room has ended without a result, else nil.
function Fight.PlayRoom(host, port, roomId, actorId, done)
  Fight.Prepare(function()
    FGCSharpCallLua.ForceLeaveMapDestroy(true, false)
    play = { done = done, steer = FightPilot.Steer, isRoom = true }
    Fight.roomId = nil
    ShowLoadingScreen(SAMPLE_MAP)
    SetActorId(actorId)
    MavoGame.BattleNetRunTime.Instance:Conn(host, port, function()
      if roomId == 0 then Send(MavoGame.FspGameCreateRoom, {}) else Join(roomId or 0) end
    end)
  end)
end

return Fight
