local Shop = {}

local SampleShop, Windows = require("SampleShop"), require("Windows")

local PRODUCTS = { small_btn = "100gems14", large_btn = "300gems14" } -- by the name of their button
local OFFER = 42
local window

local function ShowStatus(text)
  if not window then return end -- a purchase goes on when the player leaves
  Windows.SetText(window, "status", text)
  window:Find("purse"):SetActive(SampleShop.Gems() > 0) -- the server tells the total only with a purchase
  Windows.SetText(window, "purse/gems", tostring(SampleShop.Gems()))
end

local function Buy(button)
  if IapManager.IsPurchaseProcessing() then return end
  ShowStatus("Waiting for the store...")
  SampleShop.Buy(PRODUCTS[button], OFFER, function(code, isOnItsWay)
    if code == 0 then
      ShowStatus("Thank you! The server has sent your gems.")
    elseif isOnItsWay then
      ShowStatus("Your purchase is paid and on its way. Tap again to ask for it; nothing new is sold.")
    else
      ShowStatus("The purchase has failed with the code " .. code .. ".")
    end
  end)
end

Shop.Prepare = SampleShop.Open

function Shop.Open()
  window = Windows.Open("Shop", Buy)
  for button, product in pairs(PRODUCTS) do
    Windows.SetText(window, button .. "/amount", IapManager.GetGemByProductId(product) .. " gems")
    Windows.SetText(window, button .. "/price/label", IapManager.GetProductFormattedPrice(product))
  end
  ShowStatus("The desktop's store takes no real money.")
end

function Shop.Close()
  Windows.Close("Shop")
  window = nil
end

return Shop
