-- The first script of the sample game.

-- The server has newer content, which a running game takes by a reload. A player who would rather go on is asked again at
-- the next version.
local function AskForReload()
  MsgManager.LuaBroadcast("Error:action_open", {
    err_title = "Update",
    content = "A new version of the game is ready.",
    button_num = 2,
    left_btn_lb = "Later",
    right_btn_lb = "Reload",
    right_callback = "Error:action_err_reload",
  })
end

-- The game's systems are there; the loading screen is still open.
function Main() require("Messages").Listen("user:action_system_reload", AskForReload) end

local function OnLoggedIn()
  UtilUserData.SetUserId(BinDatabase.UserId)
  Log4NetManager.InitLogExceptionPrefix() -- the reports name the player from now on
  MVUtil.UpdateIsFinishedLogin()
  MVUINew.LoadMainSceneFinish()
  MVUINew.LoadingOver()

  MVUtil.InitSdk({ "facebook", "firebase" })
  require("SampleShop").AwaitStore() -- it credits the purchases of earlier runs
  if GameMain.HasScriptFile then return end -- the screen belongs to that script
  require("Home").Open()
end

local function OnLoginFailed(request)
  MsgManager.LuaBroadcast("Error:action_open", {
    content = LoginModel.GetAccountErrLabel(request.m_err_code),
    ok_callback = "Error:action_err_reload",
  })
end

-- Sends every exception to the collector. Operators name the parts of the game in the table, and what nobody wants to know.
local function ReportExceptions()
  Log4NetManager.Init()
  Log4NetManager.UpdateLog4NetConf('{"log4net_config":[]}')
  Log4NetManager.SetNeedReportUnhandledStatus(true)
end

-- From now on the collector hears how smoothly the game runs, and first of all how long this loading takes.
local function MeasurePlay()
  local profile = ProfileMgr.GetInstance()
  profile:OpenStatistic(true)
  profile:SetDeviceLv(DeviceManager.Devicelevel)
end

-- The loading has come to the scripts. It goes on when they say that the player is logged in.
function MainInit()
  ReportExceptions()
  MeasurePlay()
  local request = NetReq("login_get", 2003, 1)
  request.m_suc_callback = OnLoggedIn
  request.m_fail_callback = OnLoginFailed
  NetSocketProtocol.AddRequest(request)
end

-- A reload ends the scripts, but not the nodes that they have made.
function UnInitGame() require("Home").Close() end

require("Fight") -- hears of the fights that stories start
