-- A window with a list of 100,000 rows, a grid, and a slider with an input field and a typewriter.
local WidgetsWindow = {}

local Windows = require("Windows")

local ROW_COUNT = 100000
local RANKING = { "Alliance", "Members", "Power", "Northern Gate", 48, 9120, "River Folk", 50, 8700, "Red Banner", 31, 5230 }
local window

local function Part(path, class) return window:Find("widgets_page/body/" .. path):GetComponent(class) end
local function SetTitle(text) Windows.SetText(window, "widgets_page/head/title", text) end

-- The list calls this for each row that scrolls in. The number in brackets is not a part of the name that a tap reports.
local function FillRow(row, index)
  row.name = "[" .. index .. "]mail_row"
  row:Find("icon"):GetComponent("MVIcon"):SetIconName(index % 2 == 0 and "icon_coin" or "icon_gem")
  Windows.SetText(row, "text", ("Mail %d from <u>a friend</u> 😀"):format(index))
end

local function FillList()
  local list = Part("list", "MVUIListView")
  list:AddItemsByIndexOneType("mail_row", true, ROW_COUNT, list:AddSetItemFunc(FillRow))
  list:UpdateView(true)
end

local function FillGrid()
  local grid = Part("grid", "MVUIGrid")
  grid:AddItems("text_cell", RANKING, function(cell, value) Windows.SetText(cell, "", tostring(value)) end)
  grid:UpdateView(3, 2)
end

local function SetUpForm()
  local slider = Part("form/slider", "MVUISlider")
  slider.Value = 0.4
  slider:SetChangeCallback(function() SetTitle(("Volume %.0f %%"):format(slider.Value * 100)) end)
  Part("form/input", "MVUIInputField").ended:Set(function(line)
    Part("form/story", "MVUIImgText").text = line
    Part("form/story", "MVTypewriterEffect"):ResetToBeginning()
  end)
end

local function ShowPage(chosen)
  for _, page in ipairs({ "list", "grid", "form" }) do window:Find("widgets_page/body/" .. page):SetActive(page == chosen) end
  if chosen == "grid" then FillGrid() end
end

local function OnTap(button, node)
  local page = button:match("^(%a+)_btn$")
  if page then ShowPage(page) end
  if button == "mail_row" then
    local link = MVUINew.GetUnderLineString(node:Find("text")) -- the words under the finger, if they are underlined
    SetTitle(link and "Who is " .. link .. "?" or "Mail " .. MVUINew.GetParams(node.name)[0])
  end
end

function WidgetsWindow.Open()
  window = Windows.Open("Widgets", OnTap)
  FillList()
  SetUpForm()
end

function WidgetsWindow.Close() Windows.Close("Widgets") end

return WidgetsWindow
