-- Sells packs of gems. The store takes the money, the server credits the gems and sends the player's total.
local SampleShop = {}

local NOT_CREDITED = 10105 -- an error code

local gems = 0
local uncredited -- the id of a product
local waits = {}

local function When(isOver, done) table.insert(waits, { isOver = isOver, done = done }) end

table.insert(OnUpdate, function()
  for index = #waits, 1, -1 do
    if waits[index].isOver() then table.remove(waits, index).done() end
  end
end)

-- Logs in and asks the store for its products, unless the loading has done that. Purchases that an earlier run has left
-- open are credited from then on.
function SampleShop.Open(done)
  if not BinDatabase.LoginOver then
    local request = NetReq("init", 2005, 1)
    request.m_suc_callback = function()
      UtilUserData.SetUserId(BinDatabase.UserId)
      BinDatabase.LoginOver = true
    end
    NetSocketProtocol.AddRequest(request)
  end
  if not IapManager.m_iap_helper then IapManager.Init() end
  When(function()
    return BinDatabase.LoginOver and IapManager.IsProductListValid() and not IapManager.m_is_requesting_recharge
  end, done)
end

local function Purchase(productId, offer, isRetry, done)
  local sequence, gemsOfProduct, rechargeType, vipLevel, storeType, storeId = 0, -1, 0, 0, 1, 1
  IapManager.AsyncPurchase(productId, offer, isRetry, sequence, gemsOfProduct, rechargeType, vipLevel, storeType, storeId, "", "")
  When(function() return not IapManager.IsPurchaseProcessing() end, function() done(IapManager.GetLastErrorCode()) end)
end

-- `done` gets the error code, which is 0 only when the gems have been credited. The offer's number goes to the server.
-- A paid purchase that got no answer blocks all others until a script retries it, so that comes first.
function SampleShop.Buy(productId, offer, done)
  local function BuyNew()
    Purchase(productId, offer, false, function(code)
      if code == NOT_CREDITED then uncredited = productId end
      if code == 0 then uncredited = nil end
      done(code)
    end)
  end
  if uncredited then Purchase(uncredited, offer, true, BuyNew) else BuyNew() end
end

-- What the server said last; 0 before the first purchase of this run.
function SampleShop.Gems()
  local json = Database.GetTable("sample_gems", true).m_data
  if json then gems = require("rapidjson").decode(json).gems end
  return gems
end

return SampleShop
