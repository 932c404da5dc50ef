-- Opens a window with a list of 100,000 rows, a grid, and a slider with an input field and a typewriter.
--
--   ./run --offline --script content/examples/widgets.lua
MVUIManager.InitViewLayer({ "Closed", "Main", "Loading" })
local window = MVUIManager.CreateWindow("Widgets", true, nil, MVUIManager.GetViewLayerByName("Main")).node
window:SetActive(true)
local body = window:Find("widgets_page/body")
local title = window:Find("widgets_page/head/title"):GetComponent("MVUIImgText")

-- The list calls this for each row that scrolls in. The number in brackets is not a part of the click's key.
local list = body:Find("list"):GetComponent("MVUIListView")
local fillRow = list:AddSetItemFunc(function(row, index)
  row.name = "[" .. index .. "]mail_row"
  row:Find("icon"):GetComponent("MVIcon"):SetIconName(index % 2 == 0 and "icon_coin" or "icon_gem")
  row:Find("text"):GetComponent("MVUIImgText").text = ("Mail %d from <u>a friend</u> 😀"):format(index)
end)
list:AddItemsByIndexOneType("mail_row", true, 100000, fillRow)
list:UpdateView(true)

local ranking = { "Alliance", "Members", "Power", "Northern Gate", 48, 9120, "River Folk", 50, 8700, "Red Banner", 31, 5230 }
local function FillGrid()
  local grid = body:Find("grid"):GetComponent("MVUIGrid")
  grid:AddItems("text_cell", ranking, function(cell, value) cell:GetComponent("MVUIImgText").text = tostring(value) end)
  grid:UpdateView(3, 2)
end

local slider = body:Find("form/slider"):GetComponent("MVUISlider")
slider.Value = 0.4
slider:SetChangeCallback(function() title.text = ("Volume %.0f %%"):format(slider.Value * 100) end)
body:Find("form/input"):GetComponent("MVUIInputField").ended:Set(function(line)
  local story = body:Find("form/story")
  story:GetComponent("MVUIImgText").text = line
  story:GetComponent("MVTypewriterEffect"):ResetToBeginning()
end)

local function ShowPage(chosen)
  for _, page in ipairs({ "list", "grid", "form" }) do body:Find(page):SetActive(page == chosen) end
  if chosen == "grid" then FillGrid() end
end

MVUIEvent.SetClickCallback(function(key, node)
  local page = key:match("^Widgets:action_(%a+)_btn$")
  if page then ShowPage(page) end
  if key == "Widgets:action_mail_row" then title.text = "Mail " .. MVUINew.GetParams(node.name)[0] end
end)
