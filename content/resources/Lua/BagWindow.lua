-- The window that was generated from content/descriptions/bag_main.xml. A generated window's taps are messages
-- on the bus.
local BagWindow = {}

local Windows = require("Windows")

local GOODS = 50
local window

local function Part(name, class) return MVUINew.FindTrans(window, name):GetComponent(class) end
local function ShowState(text) Part("empty_tab_status", "Text").text = text end
local function NameOf(index) return ("Purse of %d coins"):format(10 * (index + 1)) end

local function FillGoods()
  local goods = Part("goods_list_view", "MVUIListView")
  goods:AddItemsByIndexOneType("good_item", true, GOODS, goods:AddSetItemFunc(function(row, index)
    local icon = row:Find("icon_img")
    icon = icon:GetComponent("MVIcon") or icon:AddComponent("MVIcon")
    icon:SetIconName("icon_coin")
    Windows.SetText(row, "name_lb", NameOf(index))
    row:GetComponent("MVUIEvent").onClick = function() ShowState(NameOf(index)) end
  end))
  goods:UpdateView(true)
end

local function FillDetails()
  local prices = Part("prices_grid", "MVUIGrid")
  prices:AddItems("cell_lb", { "Bought for", 120, "Sells for", 90 }, function(cell, value)
    Windows.SetText(cell, "", tostring(value))
  end, nil)
  prices:UpdateView(2, -1)

  local tags = Part("tags_list", "MVUIList")
  tags:AddItems("tag_item", { "Common", "Tradable" }, function(tag, text) Windows.SetText(tag, "text_lb", text) end)
  tags:UpdateView()
end

local function ShowPage(page) MVUINew.SetTabSelf(MVUINew.FindTrans(window, "pages_tab_group"), page .. "_tab_status") end

local LISTENERS = {
  ["BagMain:action_goods_group_btn"] = function() ShowPage("goods") end,
  ["BagMain:action_notes_group_btn"] = function() ShowPage("notes") end,
  ["BagMain:action_sell_btn"] = function() ShowState("Nobody buys that today") end,
}

-- The description gives the buttons of a group only their names.
local function AddCaptions()
  for name, caption in pairs({ goods = "Goods", notes = "Notes" }) do
    local button = MVUINew.FindTrans(window, name .. "_group_btn")
    Windows.SetText(button, "selected_tab_status/caption_lb", caption)
    Windows.SetText(button, "unselect_tab_status/caption_lb", caption)
  end
  for _, name in ipairs({ "name", "price" }) do
    Windows.SetText(MVUINew.FindTrans(window, name .. "_group_btn"), "caption_lb", "By " .. name)
  end
end

function BagWindow.Open()
  window = Windows.Open("BagMain")
  FillGoods()
  FillDetails()
  AddCaptions()
  for key, listener in pairs(LISTENERS) do MsgManager.AddListener(key, listener) end
end

function BagWindow.Close()
  for key, listener in pairs(LISTENERS) do MsgManager.LuaRemoveListener(key, listener) end
  Windows.Close("BagMain")
end

return BagWindow
