-- Takes the place of the sample's home window, which opens after the login: a short session with the server.
local Home = {}
local json = require("rapidjson")

local function Read(name) return json.decode(Database.GetTable(name, true).m_data) end

local function Ask(command, parameters, done, failed)
  local request = NetReq(command, 2003, 1)
  request:AddJsonParam(json.encode(parameters))
  request.m_suc_callback = done
  request.m_fail_callback = failed or function(this)
    print(command .. " failed with " .. this.m_err_code)
    Engine.Application.Quit()
  end
  NetSocketProtocol.AddRequest(request)
end

local function ShowBag()
  print("bag " .. Read("bag").items.sword)
end

-- The server ends the connection after this command. What is asked before the game has noticed fails with it.
local function Leave()
  local function AskAgain()
    Ask("bag", {}, function()
      ShowBag()
      Engine.Application.Quit()
    end, AskAgain)
  end
  Ask("leave", {}, AskAgain)
end

local function LoseHeader()
  Ask("forget", {}, function()
    Ask("bag", {}, ShowBag, function(request)
      print("refused " .. request.m_err_code)
      Leave()
    end)
  end)
end

local function OnPush(names)
  local news = JSONObject(Database.GetTable("news", true).m_data, true)
  print("pushed " .. names, Read("mail").subject, news:print())
  LoseHeader()
end

function Home.Open()
  print("logged in as " .. BinDatabase.UserId .. " on " .. BinDatabase.ServerId)
  NetSocketProtocol.onReceivePushData:Add(OnPush)
  Ask("buy", { item = "sword", count = 2 }, ShowBag)
end

function Home.Close() end

return Home
