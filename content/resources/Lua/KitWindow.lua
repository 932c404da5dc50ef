-- A screen of the older widget kit: a list view of each generation, and two tabs with a grid and a reward.
local KitWindow = {}

local ROW_COUNT = 1000
local RANKING = { "Alliance", "Members", "Power", "Northern Gate", 48, 9120, "River Folk", 50, 8700, "Red Banner", 31, 5230 }

local function ShowText(node, value) UiUtil.SetLabel(node, tostring(value)) end

local function FillList(list)
  local mails = {}
  for number = 1, ROW_COUNT do
    mails[number] = "Mail " .. number
  end
  list:AddItems("row", true, mails, function(row, mail) ShowText(row:Find("text"), mail) end)
  list:UpdateView(true)
end

function KitWindow.Open()
  if not WindowManager.s_root then WindowManager.Init() end
  local window = WindowManager.GetPluginTrans("Kit", true)
  window:SetActive(true)
  FillList(window:Find("camera_list_view"):GetComponent("MVListView"))
  FillList(window:Find("panel_list_view"):GetComponent("MVListView2"))

  local grid = window:Find("tabs/ranking_tab_status/grid"):GetComponent("MVGrid")
  grid:AddItems("text", RANKING, ShowText)
  grid:UpdateView(3, 2)

  -- Showing a tab shows all below it, so the grid's pool would appear with Active.
  local tabs = window:Find("tabs"):GetComponent("MVTabGroup")
  local function ShowReward()
    tabs:ActiveSelf("reward_tab_status")
    window:Find("tabs/reward_tab_status/reward"):GetComponent("MVReward"):UpdateView("coin")
  end
  local function ShowRanking() tabs:ActiveSelf("ranking_tab_status") end
  window:Find("tabs"):GetComponent("MVDrag"):SetCallback(ShowReward, ShowRanking, 50)
  return window
end

function KitWindow.Close() WindowManager.UnInit() end

return KitWindow
