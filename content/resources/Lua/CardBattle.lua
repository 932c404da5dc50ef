-- Plays a card battle on the screen. The scripts own the scene, the models and the window, and hand them to the battle's
-- manager by messages; the manager answers through the one function that hears the native side.
--
--   CardBattle.LoadTables(tablesJson)
--   CardBattle.Play(inputJson, function(recordJson) CardBattle.Close() end)
--
-- A battle that starts before the fight game has loaded (`Fight.Prepare`) lacks its first effects.
local CardBattle = {}

local json = require("rapidjson")
require("DataDocm")
local MainCamera, Messages, Windows = require("MainCamera"), require("Messages"), require("Windows")

local ARENA = 2 -- a type of battle that has a map of its own
local SPEEDS = { 10000, 20000 }
local scene, window, camera, returnCamera, onFinish, isPaused, speed

function CardBattle.Send(action, text) MVUtil.BroadcastMsgToNative("RPGBattle:action_" .. action, text or "") end
local function SendTable(action, parameters)
  MVUtil.BroadcastMsgToNativeWithParam("RPGBattle:action_" .. action, parameters)
end

local function SetLabel(path, text) Windows.SetText(window, "hero_battle_main_full_page/head/" .. path, text) end

local function LabelButtons()
  SetLabel("speed_btn/label", "Speed " .. speed .. "x")
  SetLabel("pause_btn/label", isPaused and "Go on" or "Pause")
end

local handlers = {
  ["HeroBattleMain:action_set_count_down"] = function(seconds) SetLabel("count_down", seconds) end,
  ["HeroBattleMain:action_show_cur_wave"] = function(text)
    local waves = json.decode(text)
    SetLabel("wave", ("Wave %d of %d"):format(waves.cur_wave, waves.total_wave))
  end,
  ["HeroBattleMain:action_hide_wave"] = function() SetLabel("wave", "") end,
  ["HeroBattleMain:action_close"] = function() window:SetActive(false) end,
  ["RPGBattle:action_finish_battle"] = function(record) onFinish(record) end,
}

local buttons = {
  skip_btn = function() CardBattle.Send("skip_battle") end,
  pause_btn = function()
    isPaused = not isPaused
    CardBattle.Send(isPaused and "pause_game" or "restart_game")
    LabelButtons()
  end,
  speed_btn = function()
    speed = speed % #SPEEDS + 1
    CardBattle.Send("set_btn_speed_up", json.encode({ speed_up = SPEEDS[speed], time_speed = 1 }))
    LabelButtons()
  end,
  -- The avatar's name carries the hero's index.
  icon_btn = function(node)
    CardBattle.Send("hero_click", tostring(MVUINew.GetParams(node.parent.parent.name)[0]))
  end,
}

local function Dispatch(functions)
  return function(key, argument)
    if functions[key] then functions[key](argument) end
  end
end

local function PlaceCamera()
  camera = URPBaseCamera.GetInstance():GetCamera()
  returnCamera = MainCamera.Borrow({ isOrthographic = true, orthographicSize = 4 })
  camera.node.position = Engine.Vector3(1, 8, -10)
  camera.node:LookAt(Engine.Vector3(1, 0, 1.2))
end

-- One model for each unit, in the order of the waves: a position that is listed again serves the next wave.
local function PlaceModels(lists, side, units, root, modelName)
  local positions, models, handles = {}, {}, {}
  for index, unit in ipairs(units) do
    positions[index], handles[index] = unit.m_pos or 1, 0
    ResMgr.LoadRPGModel(modelName, function(_, model) models[index] = model end, nil,
      scene:Find("battle_state_root/hero_root/" .. root))
  end
  lists[side .. "_pos_list"], lists[side .. "_trans_list"], lists[side .. "_entity_handle_list"] = positions, models, handles
end

function CardBattle.LoadTables(text) JsonGameData.DocumentInit(JSONObject(text)) end

-- Everything but the start.
function CardBattle.SetUp(inputText, finish)
  onFinish, isPaused, speed = finish, false, 1
  for key, handler in pairs(handlers) do Messages.Listen(key, handler) end
  scene = scene or ResMgr.LoadScene("UI/Scene/RpgBattle/rpg_battle_root", function() end)
  if not camera then PlaceCamera() end
  SendTable("load_map", {
    battle_type = ARENA, scene_camera = camera, map_name = "meadow",
    fogColor = "#8CB8E0", fogStartDistance = "30", fogEndDistance = "80",
  })

  local input, lists, enemies = json.decode(inputText), {}, {}
  for _, wave in ipairs(input.enemies) do table.move(wave.monster_list, 1, #wave.monster_list, #enemies + 1, enemies) end
  PlaceModels(lists, "self", input.players, "left_root", "card_1")
  PlaceModels(lists, "enemy", enemies, "right_root", "card_foe")
  SendTable("set_card_trans", lists)
  CardBattle.Send("init_battle", inputText)

  window = Windows.Open("HeroBattleMain", Dispatch(buttons))
  SendTable("main_view_open", { main_view_trans = window })
end

function CardBattle.Play(inputText, finish)
  CardBattle.SetUp(inputText, finish)
  LabelButtons()
  CardBattle.Send("start_battle")
end

local function ReadSample(name)
  local file <close> = assert(io.open(Engine.Application.dataPath .. "/battle/" .. name))
  return file:read("a")
end

function CardBattle.PlaySample(finish)
  CardBattle.LoadTables(ReadSample("tables.json"))
  CardBattle.Play(ReadSample("two_waves.json"), finish)
end

-- The scene and the window stay for the next battle.
function CardBattle.Close()
  CardBattle.Send("release")
  window:SetActive(false)
end

-- Ends the battle, if one is running, and gives up the scene, the window and the camera.
function CardBattle.Unload()
  CardBattle.Close()
  Windows.Close("HeroBattleMain")
  Engine.Scene.DestroyNow(scene)
  returnCamera()
  scene, window, camera = nil, nil, nil
end

return CardBattle
