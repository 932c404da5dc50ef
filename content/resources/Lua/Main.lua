-- The first script of the sample game.

-- The game's systems are there; the loading screen is still open.
function Main() end

-- The loading has come to the scripts. It goes on when they say that the player is logged in.
function MainInit()
  MVUtil.InitSdk({ "facebook", "firebase" })
  LoginModel.IsFinishedLogin = true
  require("SampleWindow").Open()
end
