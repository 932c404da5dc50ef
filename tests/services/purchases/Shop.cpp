/*
 * Plays the phone's store and the game's server around a running game, so that a test decides when
 * either of them acts. Start hooks the store's functions; a purchase then becomes a Sale, and the
 * store's replies wait in m_events until RunStoreEvent hands them over. Serve takes the recharge
 * requests from the game's network queue and answers them out of the ledger. RunFor alternates
 * store, server and game. Sales and ledger survive Kill, while the world and the waiting events do
 * not.
 */
#include "services/purchases/Shop.h"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>

#include "core/account/UtilUserData.h"
#include "core/bus/Manager.h"
#include "core/bus/MsgManager.h"
#include "core/cipher/CryptCompress.h"
#include "core/clocks/TimerManager.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "engine/device/Files.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "net/driver/NetSocketProtocol.h"
#include "services/purchases/IapManager.h"

using Engine::Store;

void Shop::Start() {
  world.emplace(data.Path());
  world->StartReporting();
  SetUpStore();
  UtilUserData::SetUserId(m_user);
  TimerManager::SetGameTime(m_time);
  BinDatabase::SetLoginOver(true);
  MsgManager::SetMsgToLuaCbk(
      [this](const std::string& key, const std::string& text) { messages.push_back(key + " " + text); });
  IapManager::Init();
}

void Shop::Kill(int64_t secondsAway) {
  // Log and clock must be read before world.reset(), as both belong to the running game.
  // EverythingLogged already contains the earlier runs, so assigning it loses nothing.
  m_loggedBefore = EverythingLogged();
  m_time = TimerManager::GameTimeMs() + secondsAway * 1000;
  world.reset();
  // Waiting events die with the game. Paid, unconfirmed sales are queued again when the store is
  // next initialised, but a refusal or a deferral is not repeated.
  m_events.clear();
  m_products.clear();
  Start();
}

// Unlike Kill, this keeps the world, the store's queue and the log; requests still waiting for the
// server are dropped.
void Shop::Reload() {
  IapManager::UnInit();
  NetSocketProtocol::ClearRequest();
  Manager::DestroyManagerObj();
  RunStoreEvent();  // comes while nobody listens
  world->Step();
  Manager::MakeManagerObj();
  IapManager::Init();
}

void Shop::Become(int32_t user) {
  m_user = user;
  UtilUserData::SetUserId(user);
}

int32_t Shop::Buy(const std::string& product, int64_t pid, bool isRetry) {
  // The store's purchase call carries just a product and a mark, so OnPurchase reads the pid from
  // here. It has to be set before AsyncPurchase.
  m_askedPid = pid;
  IapManager::AsyncPurchase(product, pid, isRetry, pid, -1, 0, 3, 1, static_cast<int32_t>(pid) + 1000, "", "");
  return IapManager::GetLastErrorCode();
}

void Shop::SetUpStore() {
  Store& store = Store::Current();
  store.addProduct = [this](const std::string& id, Engine::ProductType type) {
    m_products.push_back({.id = id, .type = type, .priceText = "$1.00", .price = 1, .currency = "USD"});
  };
  store.products = [this] { return m_products; };
  // ready() is queued ahead of the repeated deliveries, so the game hears of them in that order.
  store.initialise = [this] {
    m_events.push_back([] { Store::Current().ready(); });
    RepeatDeliveries();
  };
  store.purchase = [this](const std::string& id, const std::string& mark) { OnPurchase(id, mark); };
  store.confirm = [this](const std::string& id) { OnConfirm(id); };
}

void Shop::OnPurchase(const std::string& product, const std::string& mark) {
  EXPECT_EQ(mark.size(), 36u);
  EXPECT_THAT(FileText(Const::IAP_PURCHASE_RECORD_FILE), testing::HasSubstr(mark))
      << "The store was asked for " << product << " before its details were on disk.";
  std::optional<Engine::PurchaseFailure> failure = std::exchange(nextFailure, {});
  const Choice choice = std::exchange(nextChoice, Choice::Pay);
  // sellsAllTheSame is used up only when there is a failure; before a successful purchase it stays
  // set for the next one.
  const bool isSold = !failure || std::exchange(sellsAllTheSame, false);
  bool isDuplicate = false;
  // A paid sale blocks its product for everybody until it is confirmed, an unpaid one just for the
  // user who ordered it and until it is refunded.
  for (const Sale& sale : sales) {
    // The player of another account has another one in the store, too.
    const bool isPending = sale.isPaid ? !sale.isConfirmed : sale.user == m_user && !sale.isRefunded;
    isDuplicate |= sale.record.productId == product && isPending;
  }
  if (isDuplicate) failure = Engine::PurchaseFailure::DuplicateTransaction;
  if (failure) m_events.push_back([product, failure] { Store::Current().purchaseFailed({.id = product}, *failure); });
  if (choice == Choice::Leave || isDuplicate || !isSold) return;
  // One of the two phone systems writes marks in capitals.
  Sale& sale = Sell(product, m_askedPid, sales.size() % 2 == 0 ? mark : Engine::ToUpper(mark));
  // Sell returns a sale that counts as paid. Marking it unpaid keeps RepeatDeliveries from handing
  // over goods before Clear.
  sale.isPaid = false;
  if (choice == Choice::Pay) Clear(sale);
  if (choice == Choice::PayLater && tellsOfLatePayments) {
    m_events.push_back([product] { Store::Current().purchaseDeferred({.id = product}); });
  }
}

void Shop::Clear(Sale& sale) {
  sale.isPaid = true;
  // The event holds a reference to the sale. It stays valid because sales is a deque that grows
  // only at its end.
  m_events.push_back([this, &sale] { Deliver(sale); });
}

Shop::Sale& Shop::Sell(const std::string& product, int64_t pid, const std::string& mark) {
  // Numbers start at 1 and are not reused, since no sale is removed: the first has token secret-1
  // and order 1001.
  const std::string number = std::to_string(sales.size() + 1);
  return sales.emplace_back(
      Engine::PurchaseRecord{
          .productId = product, .orderId = "100" + number, .token = "secret-" + number, .mark = mark},
      pid, m_user);
}

// The game confirms by product id alone, so with several open sales of a product the one delivered
// last is meant. Sales that were not delivered yet are passed over, and without a match nothing
// happens.
void Shop::OnConfirm(const std::string& product) {
  Sale* last = nullptr;
  for (Sale& sale : sales) {
    if (sale.record.productId != product || sale.isConfirmed || sale.delivery == 0) continue;
    if (!last || sale.delivery > last->delivery) last = &sale;
  }
  if (!last) return;
  last->isConfirmed = true;
  const bool isSettled =
      last->isRefunded || std::ranges::count(ledger.Entries(), last->record.token, &Ledger::Entry::token) > 0;
  EXPECT_TRUE(isSettled || !checksRules) << last->record.token << " was confirmed before the server had it.";
}

void Shop::Deliver(Sale& sale) {
  // Numbered before the call, because the game may confirm from inside it and OnConfirm goes by
  // this number.
  sale.delivery = ++m_deliveries;
  Store::Current().delivered({{.id = sale.record.productId, .transactionId = sale.record.token}, {sale.record}});
}

void Shop::RepeatDeliveries() {
  for (Sale& sale : sales) {
    if (sale.isPaid && !sale.isConfirmed) m_events.push_back([this, &sale] { Deliver(sale); });
  }
}

bool Shop::RunStoreEvent() {
  if (m_events.empty()) return false;
  // Taken off the queue before it runs, since an event may queue others.
  const std::function<void()> event = std::move(m_events.front());
  m_events.pop_front();
  event();
  return true;
}

void Shop::RunStoreEvents() {
  while (RunStoreEvent()) continue;
}

ServerAnswer Shop::Answer(const JSONObject& parameters) {
  constexpr int32_t kVoid = 37200;
  const std::string token = parameters.GetField("purchase_info").GetField("purchase_token").str();
  const auto isRefunded = [&](const Sale& sale) { return sale.record.token == token && sale.isRefunded; };
  ServerAnswer answer;
  answer.code = kVoid;
  return std::ranges::any_of(sales, isRefunded) ? answer : ledger.Recharge(parameters, UtilUserData::GetUserId());
}

int32_t Shop::Serve() {
  int32_t count = 0;
  for (const char* command : {"gem_recharge", "operate_gem_recharge"}) {
    while (const auto request = NetSocketProtocol::PopWaitRequestByCommand(command)) {
      ++count;
      requests.push_back(request->m_command + " " + request->json_param);
      const ServerAnswer answer = Answer(JSONObject(request->json_param));
      const bool isClosed = answer.afterwards == "close";
      // A closed connection ends the request with a network error, while a silent answer leaves it
      // undone for the game to deal with.
      request->m_err_code = isClosed ? NetSocketProtocol::NET_ERR : answer.code;
      if (isClosed || !answer.isSilent) request->SetIsDone(true);
    }
  }
  return count;
}

// Each round is half a second, so RunFor(2) makes four. Whatever the game asks for during Step is
// answered in the next round at the earliest.
void Shop::RunFor(double seconds) {
  for (double time = 0; time < seconds; time += 0.5) {
    RunStoreEvents();
    Serve();
    world->Step(1, 0.5);
  }
}

void Shop::WithFullDisk(const std::function<void()>& work) {
  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  // Only the soft limit drops to zero, as an unprivileged process could not raise the hard one
  // again. SIGXFSZ has to be ignored, or the first write would end the process instead of failing.
  // The shared_ptr calls its deleter even for a null pointer, so the limit returns also when work
  // throws.
  const rlimit full = {0, before.rlim_max};
  std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &full);
  const std::shared_ptr<void> restore(nullptr, [&](void*) { setrlimit(RLIMIT_FSIZE, &before); });
  work();
}

std::string Shop::FileText(const char* name) const {
  return Engine::Files::Exists(data / name) ? CryptCompress::DecryptString(Engine::Files::ReadText(data / name)) : "{}";
}

// An absent file and one that holds an empty object both count as empty.
bool Shop::AreFilesEmpty() const {
  return FileText(Const::IAP_PURCHASE_RECORD_FILE) == "{}" &&
         FileText(Const::LAST_FAILED_IAP_PURCHASE_RECORD_FILE) == "{}" &&
         FileText(Const::AWAITING_CONFIRM_IAP_PURCHASE_RECORD_FILE) == "{}";
}
