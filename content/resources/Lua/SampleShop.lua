-- Sells packs of gems. The store takes the money, the server credits the gems and sends the player's total.
local SampleShop = {}

local NOT_CREDITED, UNFINISHED = 10105, 20719 -- error codes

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

-- What the server has settled without an answer reaching us, by what it says of a retry.
local function IsSettled()
  local code = IapManager.GetFailedErrorCode()
  return code >= 37100 and code <= 37299
end

local function Purchase(productId, offer, isRetry, done)
  -- The manager keeps one error code for all, so a second purchase is refused here.
  if IapManager.IsPurchaseProcessing() then return done(UNFINISHED) end
  local sequence, gemsOfProduct, rechargeType, vipLevel, storeType, storeId = 0, -1, 0, 0, 1, 1
  IapManager.AsyncPurchase(productId, offer, isRetry, sequence, gemsOfProduct, rechargeType, vipLevel, storeType, storeId, "", "")
  When(function() return not IapManager.IsPurchaseProcessing() end, function() done(IapManager.GetLastErrorCode()) end)
end

-- `done` gets the error code, which is 0 only when the gems have been credited, and whether a purchase is paid and still on
-- its way. The next call then settles that one and sells nothing, since the player thinks that he has bought it already.
-- The offer's number goes to the server.
function SampleShop.Buy(productId, offer, done)
  local isRetry = uncredited ~= nil
  Purchase(uncredited or productId, offer, isRetry, function(code)
    if code == NOT_CREDITED and IsSettled() then
      uncredited = nil
      if isRetry then code = 0 end
    elseif code == NOT_CREDITED then
      uncredited = uncredited or productId
    elseif code == 0 then
      uncredited = nil
    end
    done(code, code == NOT_CREDITED and uncredited ~= nil)
  end)
end

-- What the server said last; 0 before the first purchase of this run.
function SampleShop.Gems()
  local json = Database.GetTable("sample_gems", true).m_data
  if json then gems = require("rapidjson").decode(json).gems end
  return gems
end

return SampleShop
