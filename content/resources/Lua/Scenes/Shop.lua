local Shop = {}

local Messages, SampleShop, Windows = require("Messages"), require("SampleShop"), require("Windows")

local PRODUCTS = { small_btn = "100gems14", large_btn = "300gems14" } -- by the name of their button
local OFFER = 42
local WELCOME = "The desktop's store takes no real money."
local HINTS = { -- by what the player waits for
  store = "Waiting for the store. The shop opens when it answers.",
  unfinished = "Waiting for the store to finish your purchase...",
  credit = "Your purchase is paid. Waiting for the server to send your gems...",
  retry = "Your purchase is paid and on its way. Tap again to ask for it; nothing new is sold.",
  other = "Another player's purchase on this device is still on its way. The shop sells again when he has his gems.",
  payment = "Your payment is pending. The gems come when it has gone through.",
}
local THANKS = "Thank you! The server has sent your gems."
local DOUBLE_TAP = 0.4 -- seconds

local window, openedAt
local news -- how a purchase has ended, until the window shows it
local shownHint -- what the player waited for when the status was written

-- What the player waits for also changes without him: the store comes back, or the server credits an earlier purchase.
local function UpdateStatus()
  if not window then return end
  local awaited = SampleShop.Awaited()
  if not news and awaited == shownHint then return end
  Windows.SetText(window, "status", news or HINTS[awaited] or WELCOME)
  news, shownHint = nil, awaited

  for button, product in pairs(PRODUCTS) do
    window:Find(button):SetActive(awaited ~= "store")
    Windows.SetText(window, button .. "/price/label", IapManager.GetProductFormattedPrice(product))
  end
  window:Find("purse"):SetActive(SampleShop.Gems() > 0) -- the server tells the total only with a purchase
  Windows.SetText(window, "purse/gems", tostring(SampleShop.Gems()))
end
table.insert(OnUpdate, UpdateStatus)

local function Explain(product, code, answer)
  if code == 0 then return THANKS end
  if code == 10110 then return "You have cancelled the purchase." end
  if code == 10104 and SampleShop.IsPaidByAnother(product) then
    return "Another player's payment for these gems is pending. Meanwhile the store sells only the others."
  end
  if code == 10105 and answer >= 37200 and answer <= 37299 then
    return "This purchase is void, because its payment was taken back."
  end
  if code == 10105 and answer == 37600 then return HINTS.payment end
  local awaited = SampleShop.Awaited()
  if awaited == "unfinished" then
    return "The store hasn't finished your last purchase. Until then it sells nothing else."
  end
  return HINTS[awaited] or "The purchase has failed with the code " .. code .. "."
end

local function Buy(button)
  -- Who has tapped twice on the shop's card in the home window hasn't chosen anything yet.
  if Engine.Clock.time < openedAt + DOUBLE_TAP then return end
  local product = PRODUCTS[button]
  SampleShop.Buy(product, OFFER, function(code, answer) news = Explain(product, code, answer) end)
  UpdateStatus()
end

function Shop.Open()
  SampleShop.Open()
  window, openedAt, shownHint = Windows.Open("Shop", Buy), Engine.Clock.time, false
  for button, product in pairs(PRODUCTS) do
    Windows.SetText(window, button .. "/amount", IapManager.GetGemByProductId(product) .. " gems")
  end
  UpdateStatus()
end

function Shop.Close()
  Windows.Close("Shop")
  window = nil
end

-- A purchase of an earlier run has come by itself: "uid:1001,gem_num:2200".
Messages.Listen("user:action_delay_purchase_success", function(purchase)
  if SampleShop.IsOwn(tonumber(purchase:match("uid:(-?%d+)"))) then news = THANKS end
end)

return Shop
