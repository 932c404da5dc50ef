-- Opens the window that was generated from content/descriptions/bag_main.xml, and fills its list.
--
--   ./run --offline --script content/examples/generated_window.lua
MVUIManager.InitViewLayer({ "Closed", "Main", "Loading" })
local window = MVUIManager.CreateWindow("BagMain", true, nil, MVUIManager.GetViewLayerByName("Main")).node
window:SetActive(true)

local function Part(name, class) return MVUINew.FindTrans(window, name):GetComponent(class) end

local goods = Part("goods_list_view", "MVUIListView")
goods:AddItemsByIndexOneType("good_item", true, 50, goods:AddSetItemFunc(function(row, index)
  local icon = row:Find("icon_img")
  icon = icon:GetComponent("MVIcon") or icon:AddComponent("MVIcon")
  icon:SetIconName("icon_coin")
  row:Find("name_lb"):GetComponent("MVUIImgText").text = ("Purse of %d coins"):format(10 * (index + 1))
end))
goods:UpdateView(true)

local prices = Part("prices_grid", "MVUIGrid")
prices:AddItems("cell_lb", { "Bought for", 120, "Sells for", 90 }, function(cell, value)
  cell:GetComponent("MVUIImgText").text = tostring(value)
end, nil)
prices:UpdateView(2, -1)

local tags = Part("tags_list", "MVUIList")
tags:AddItems("tag_item", { "Common", "Tradable" }, function(tag, text)
  tag:Find("text_lb"):GetComponent("MVUIImgText").text = text
end)
tags:UpdateView()
