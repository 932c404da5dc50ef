-- The first script of the sample game.

-- The game's systems are there; the loading screen is still open.
function Main() end

local function OnLoggedIn()
  UtilUserData.SetUserId(BinDatabase.UserId)
  MVUtil.UpdateIsFinishedLogin()
  MVUINew.LoadMainSceneFinish()
  MVUINew.LoadingOver()

  MVUtil.InitSdk({ "facebook", "firebase" })
  if not GameMain.HasScriptFile then require("SampleWindow").Open() end
end

local function OnLoginFailed(request)
  MsgManager.LuaBroadcast("Error:action_open", {
    content = LoginModel.GetAccountErrLabel(request.m_err_code),
    ok_callback = "Error:action_err_reload",
  })
end

-- The loading has come to the scripts. It goes on when they say that the player is logged in.
function MainInit()
  local request = NetReq("login_get", 2003, 1)
  request.m_suc_callback = OnLoggedIn
  request.m_fail_callback = OnLoginFailed
  NetSocketProtocol.AddRequest(request)
end
