-- Sells packs of gems. The store takes the money, the server credits the gems and sends the player's total.
local SampleShop = {}

local NOT_CREDITED, UNFINISHED = 10105, 20719 -- error codes
local FIRST_PAUSE, LONGEST_PAUSE = 5, 300 -- in seconds, between two tries to reach the store
local STORE_TIMER = 5001 -- a timer replaces the one of its type

local gems = 0
local waits = {}

local function When(isOver, done) table.insert(waits, { isOver = isOver, done = done }) end

table.insert(OnUpdate, function()
  for index = #waits, 1, -1 do
    if waits[index].isOver() then table.remove(waits, index).done() end
  end
end)

-- Asks for a store that was away when the game started, until it has products. It stays away until a script does so, and
-- so long the purchases of earlier runs wait, too.
function SampleShop.AwaitStore(pause)
  if IapManager.IsProductListValid() then return end
  if not IapManager.IsIniting() then IapManager.AsyncInit() end
  pause = pause or FIRST_PAUSE
  local function TryAgain() SampleShop.AwaitStore(math.min(2 * pause, LONGEST_PAUSE)) end
  TimerManager.AddTimer(TimerInfo(TimerManager.GameTime() + pause, TryAgain, STORE_TIMER))
end

-- Logs in and asks the store for its products, unless the loading has done that. Purchases that an earlier run has left
-- open are credited from then on. `done`, which may be nil, is called when something can be bought.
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
  SampleShop.AwaitStore()
  if not done then return end
  When(function()
    return BinDatabase.LoginOver and IapManager.IsProductListValid() and not IapManager.m_is_requesting_recharge
  end, done)
end

-- The manager settles the purchases of all accounts that have played on this device. 0 is none of them.
function SampleShop.IsOwn(userId) return userId == 0 or userId == UtilUserData.GetUserId() end

local function FindPaid(records)
  for _, record in pairs(records) do
    if record.m_transaction_id ~= "" and SampleShop.IsOwn(record.user_id) then return record end
  end
end

local function IsOwnCreditAwaited()
  for token, record in pairs(IapManager.m_awaiting_confirm_iap_purchase_info_record_dict) do
    if SampleShop.IsOwn(record.user_id) and IapManager.m_delay_recharge_product_dict:ContainsKey(token) then return true end
  end
end

-- What the player waits for, also when the shop was left or the game restarted meanwhile:
--
--   "store"       the store cannot be reached yet
--   "unfinished"  the store or the server has not finished his purchase
--   "credit"      a purchase of an earlier run is paid, and the manager asks the server for it again and again
--   "retry"       a purchase is paid but not credited, and the next call of `Buy` asks for it
--   "other"       a purchase of another account on this device is paid but not credited. Until then nothing is sold
--   "payment"     the payment of a purchase is pending. The store sells other products meanwhile
--   nil           nothing
function SampleShop.Awaited()
  if not IapManager.IsProductListValid() then return "store" end
  if IapManager.IsNormalProcessing() then return "unfinished" end
  if IsOwnCreditAwaited() then return "credit" end
  if FindPaid(IapManager.m_iap_purchase_info_record_dict) then return "retry" end
  if IapManager.m_delay_recharge_product_dict.Count > 0 then return "other" end
  if FindPaid(IapManager.m_last_failed_iap_purchase_info_record_dict) then return "payment" end
end

-- Whether the payment of another account on this device is pending for that product. The store doesn't sell it meanwhile.
function SampleShop.IsPaidByAnother(productId)
  for _, record in pairs(IapManager.m_last_failed_iap_purchase_info_record_dict) do
    local isPaid = record.m_product_id == productId and record.m_transaction_id ~= ""
    if isPaid and not SampleShop.IsOwn(record.user_id) then return true end
  end
  return false
end

local function Result()
  local code, answer = IapManager.GetLastErrorCode(), IapManager.GetFailedErrorCode()
  local wasCreditedBefore = code == NOT_CREDITED and answer >= 37100 and answer <= 37199
  return wasCreditedBefore and 0 or code, answer
end

-- `done` gets the error code, which is 0 only when the gems have been credited, and what the server has answered. While
-- a purchase is paid but not credited, the call asks the server for that one and sells nothing, since the player thinks
-- that he has bought it already. The offer's number goes to the server.
function SampleShop.Buy(productId, offer, done)
  -- The manager keeps one error code for all, so a second purchase is refused here.
  if IapManager.IsPurchaseProcessing() then return done(UNFINISHED) end
  local uncredited = FindPaid(IapManager.m_iap_purchase_info_record_dict)
  local product, isRetry = uncredited and uncredited.m_product_id or productId, uncredited ~= nil
  local sequence, gemsOfProduct, rechargeType, vipLevel, storeType, storeId = 0, -1, 0, 0, 1, 1
  IapManager.AsyncPurchase(
    product, offer, isRetry, sequence, gemsOfProduct, rechargeType, vipLevel, storeType, storeId, "", "")
  -- A store may deliver what it has called failed. That is credited like a purchase of an earlier run, after this result.
  When(function() return not IapManager.IsNormalProcessing() end, function() done(Result()) end)
end

-- What the server said last; 0 before the first purchase of this run.
function SampleShop.Gems()
  local json = Database.GetTable("sample_gems", true).m_data
  if json then gems = require("rapidjson").decode(json).gems end
  return gems
end

return SampleShop
