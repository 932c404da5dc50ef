/*
 * Lets the game run on a desktop by giving the phone services simple local answers.
 * UseFriendlyServices runs one setup function for each group, and these assign lambdas to the
 * operations of the services' Current() objects. State that several operations need, such as a
 * flag or a login token, sits behind a shared_ptr that their lambdas hold together. Answers and
 * events go through Post, so a caller gets them after its call has returned. Only the store keeps
 * something on disk: its purchases that still wait for confirmation.
 */
#include "engine/phone/FriendlyServices.h"

#include <algorithm>
#include <random>

#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/Guarded.h"
#include "engine/device/KeptFiles.h"
#include "engine/device/Log.h"
#include "engine/phone/AccountSignIn.h"
#include "engine/phone/AdMediation.h"
#include "engine/phone/Analytics.h"
#include "engine/phone/AppleServices.h"
#include "engine/phone/Attribution.h"
#include "engine/phone/ConsentDialog.h"
#include "engine/phone/Notifications.h"
#include "engine/phone/SocialNetwork.h"
#include "engine/phone/Store.h"
#include "engine/phone/Support.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

// Services answer in the next frame, because real ones never answer inside the call.
template <class Receiver, class... Parts>
void AnswerSoon(const Receiver& receiver, Parts... parts) {
  // Receiver and values are copied into the closure, since the caller's own may be gone when it
  // runs.
  Post([receiver, parts...] { receiver(parts...); });
}
// type_identity_t keeps the values out of deduction: the event alone fixes the types, and the
// values convert to them.
template <class... Args>
void RaiseSoon(const ServiceEvent<Args...>& event, std::type_identity_t<Args>... args) {
  // The event is held by reference and must outlive the posted call. Its listeners are looked up
  // only then, so one added right after the raise still hears it.
  Post([&event, args...] { event(args...); });
}

// The function holds the shared flag and not its present value, so it sees when an initialise sets
// it later.
std::function<bool()> Is(const std::shared_ptr<bool>& flag) {
  return [flag] { return *flag; };
}

// Shares nothing with any identifier that may be logged.
std::string MakeToken() {
  std::random_device random;
  std::vector<uint8_t> bytes(24);
  for (uint8_t& byte : bytes) byte = static_cast<uint8_t>(random());
  return ToHexadecimal(bytes);
}

// Sells everything at one price. Like a phone's store it remembers a purchase until that is confirmed, also across
// restarts.
class DesktopStore {
 public:
  void AddProduct(const std::string& id, ProductType type) {
    m_products.push_back({.id = id, .type = type, .title = id, .priceText = "$1.00", .price = 1, .currency = "USD"});
  }
  const std::vector<StoreProduct>& Products() const { return m_products; }

  // Products must have been added before this, because Deliver skips a record whose product it
  // can't find. Such a record stays pending. `ready` is posted ahead of the deliveries.
  void Initialise() {
    Load();
    RaiseSoon(Store::Current().ready);
    for (const PurchaseRecord& record : m_pending) Deliver(record);
  }

  void Purchase(const std::string& id, const std::string& mark) {
    const auto product = std::ranges::find(m_products, id, &StoreProduct::id);
    // An unknown id ends here without any event.
    if (product == m_products.end()) return;
    // One purchase per product may wait at a time, whatever its type. A second one fails until
    // Confirm has removed the first.
    if (FindPending(id) != m_pending.end()) {
      return RaiseSoon(Store::Current().purchaseFailed, *product, PurchaseFailure::DuplicateTransaction);
    }
    const DateTime now = DateTime::UtcNow();
    // The counter tells apart two purchases within one tick, and the ticks tell apart runs, as the
    // counter starts at 0 in each.
    const std::string order = std::to_string(now.Ticks()) + "-" + std::to_string(++m_sold);
    m_pending.push_back({id, "desktop-" + order, MakeToken(), now, 0, mark});
    // Saved before it is delivered: if the game quits in between, the next Initialise delivers the
    // purchase again.
    Save();
    Deliver(m_pending.back());
  }

  // Takes the id of the product, not of the order. An id without a pending purchase is ignored, so
  // confirming twice changes nothing.
  void Confirm(const std::string& id) {
    const auto record = FindPending(id);
    if (record == m_pending.end()) return;
    m_pending.erase(record);
    Save();
  }

 private:
  static std::string Path() { return Application::current.persistentDataPath + "/desktop_store.json"; }

  // The first match is enough, as Purchase lets no product wait twice. The iterator holds only
  // until m_pending changes.
  std::vector<PurchaseRecord>::iterator FindPending(const std::string& id) {
    return std::ranges::find(m_pending, id, &PurchaseRecord::productId);
  }

  void Deliver(const PurchaseRecord& record) const {
    // A copy, because the transaction id belongs to this purchase and must not end up in the
    // product list.
    for (StoreProduct product : m_products) {
      if (product.id != record.productId) continue;
      product.transactionId = record.token;
      RaiseSoon(Store::Current().delivered, StorePurchase{product, {record}});
    }
  }

  void Load() {
    Guarded([&] {
      constexpr int64_t kMostBytes = 256 << 10;  // each product waits at most once
      const std::optional<std::string> text = KeptFiles::Read(Path(), kMostBytes);
      if (!text) return;
      try {
        // When the text can't be parsed, the exception comes before the assignment: the list stays
        // as it was, and the damaged file is set aside.
        m_pending = FromJson<std::vector<PurchaseRecord>>(*text);
      } catch (const FormatError& error) {
        Log::Error("The purchases that were not confirmed are damaged: " + error.Message());
        KeptFiles::SetAside(Path());
      }
    });
    // Keeps nothing of the time that was read but its tick count.
    for (PurchaseRecord& record : m_pending) record.time = DateTime::FromTicks(record.time.Ticks());
  }

  void Save() const {
    // Writes the whole list each time. It contains the purchase tokens, hence the restriction to
    // the owner.
    Guarded([&] { Files::WriteSafely(Path(), ToJson(m_pending), FileReaders::OwnerOnly); });
  }

  // Not saved: the game adds its products anew in each run.
  std::vector<StoreProduct> m_products;
  // Bought but not yet confirmed. Purchase and Confirm save it after each change.
  std::vector<PurchaseRecord> m_pending;
  int32_t m_sold = 0;
};

void SetUpStore() {
  Store& store = Store::Current();
  // The lambdas share the shop, which lives as long as one of them does.
  const auto shop = std::make_shared<DesktopStore>();
  store.addProduct = [shop](const std::string& id, ProductType type) { shop->AddProduct(id, type); };
  store.initialise = [shop] { shop->Initialise(); };
  store.products = [shop] { return shop->Products(); };
  store.purchase = [shop](const std::string& id, const std::string& mark) { shop->Purchase(id, mark); };
  store.confirm = [shop](const std::string& id) { shop->Confirm(id); };
  // Reports success but delivers nothing; pending purchases come from Initialise.
  store.restore = [](const Callback<void(bool)>& done) { AnswerSoon(done, true); };
}

// It has no advertisements.
void SetUpAds() {
  constexpr int32_t kNothingToShow = 204;
  AdMediation& ads = AdMediation::Current();
  const auto isReady = std::make_shared<bool>(false);
  ads.isInitialised = Is(isReady);
  // The flag turns true inside the call to initialise, so isInitialised already says yes before
  // the `initialised` event arrives.
  ads.initialise = [&ads, isReady] {
    *isReady = true;
    RaiseSoon(ads.initialised);
  };
  ads.region = [isReady] { return *isReady ? std::optional(ConsentRegion::Other) : std::nullopt; };
  // Each load fails, so the game's path for a missing advertisement is the one that runs.
  ads.loadInterstitial = [&ads](const std::string& unit) {
    RaiseSoon(ads.interstitialLoadFailed, unit, kNothingToShow);
  };
}

void SetUpConsent() {
  ConsentDialog& dialog = ConsentDialog::Current();
  const auto isReady = std::make_shared<bool>(false);
  dialog.isInitialised = Is(isReady);
  // Nothing can go wrong here, so the callback for failures is ignored. The answer says that no
  // consent has to be collected.
  dialog.initialise = [isReady](const ConsentOptions&, const ConsentDialog::Ready& ready, const auto&) {
    *isReady = true;
    AnswerSoon(ready, ConsentNeed{false, "US"});
  };
  dialog.showFirstLayer = [](const Callback<void(ConsentAnswer)>& dismissed) {
    // The list of services is empty: whoever looks for a single service finds no entry, despite
    // AcceptAll.
    AnswerSoon(dismissed, ConsentAnswer{ConsentInteraction::AcceptAll, {}});
  };
}

void SetUpMeasurement() {
  const auto tellDevice = [](const Callback<void(std::string)>& answer) {
    AnswerSoon(answer, Device::current.uniqueId);
  };
  Attribution::Current().askEnabled = [](const Callback<void(bool)>& answer) { AnswerSoon(answer, true); };
  Attribution::Current().askDeviceId = tellDevice;
  Analytics::Current().checkDependencies = [](const Callback<void(DependencyStatus)>& answer) {
    AnswerSoon(answer, DependencyStatus::Available);
  };
  Analytics::Current().appId = [] { return "desktop"; };
  Analytics::Current().askInstanceId = tellDevice;
  // The token is made once during setup, so each request in this run gets the same one.
  Notifications::Current().askToken = [token = MakeToken()](const Callback<void(std::string)>& answer) {
    AnswerSoon(answer, token);
  };
}

// Everybody is the same player, who has no friends and sends nothing.
void SetUpAccounts() {
  AccountSignIn& account = AccountSignIn::Current();
  const auto isConfigured = std::make_shared<bool>(false);
  account.isConfigured = Is(isConfigured);
  account.configure = [isConfigured](const SignInOptions&) { *isConfigured = true; };
  account.signIn = [](const Callback<void(std::optional<SignInTask>)>& ended) {
    // The device's id serves as the player's id, so repeated sign-ins give the same player; only
    // the idToken is new each time.
    const std::string& id = Device::current.uniqueId;
    AnswerSoon(ended,
               SignInTask{.isCompleted = true, .user = {.id = id, .displayName = "Player", .idToken = MakeToken()}});
  };

  SocialNetwork& network = SocialNetwork::Current();
  const auto isReady = std::make_shared<bool>(false);
  // The pointer itself is never null: `*token` is the optional, empty while logged out, and
  // `**token` the AccessToken in it.
  const auto token = std::make_shared<std::optional<AccessToken>>();
  network.isInitialised = Is(isReady);
  network.initialise = [isReady](const Callback<void()>& done) {
    *isReady = true;
    AnswerSoon(done);
  };
  network.isLoggedIn = [token] { return token->has_value(); };
  network.accessToken = [token] { return *token; };
  // Grants all permissions that were asked for. The token is set at once, so isLoggedIn is true
  // before the answer comes.
  network.logIn = [token](const std::vector<std::string>& permissions, const SocialNetwork::Answer& answer) {
    *token = AccessToken{MakeToken(), "10001", permissions};
    // The token is copied into the answer now, so a logOut before the answer arrives doesn't
    // affect it.
    AnswerSoon(answer, SocialAnswer{.text = "{}", .token = **token});
  };
  network.logOut = network.clearAccessToken = [token] { token->reset(); };
  network.askGraph = [](GraphMethod, const std::string&, const SocialNetwork::Answer& answer) {
    AnswerSoon(answer, SocialAnswer{.text = R"({"name":"Player","data":[]})"});
  };
  // Sharing and requests end as if the player had closed the dialog, not as an error.
  const SocialAnswer cancelled{.isCancelled = true};
  network.shareLink = [=](const std::string&, const SocialNetwork::Answer& answer) { AnswerSoon(answer, cancelled); };
  network.sendAppRequest = [=](const AppRequest&, const SocialNetwork::Answer& answer) {
    AnswerSoon(answer, cancelled);
  };
}

// Each question gets a negative answer instead of silence, so a caller that waits for its callback
// can go on.
void SetUpAppleServices() {
  const std::string unsupported = "unsupported";
  AppleSignIn::Current().logIn = [=](const std::string&, const Callback<void(AppleAnswer)>& answer) {
    AnswerSoon(answer, AppleAnswer{.errorCode = unsupported, .error = unsupported});
  };
  AppleSignIn::Current().askCredential = [=](const std::string&, const Callback<void(CredentialAnswer)>& answer) {
    AnswerSoon(answer, CredentialAnswer{.errorCode = unsupported, .error = unsupported});
  };
  GameCentre& centre = GameCentre::Current();
  centre.authenticate = [=](const Callback<void(bool, std::string)>& answer) {
    AnswerSoon(answer, false, unsupported);
  };
  centre.reportProgress = [](const std::string&, double, const GameCentre::Done& done) { AnswerSoon(done, false); };
  centre.reportScore = [](int64_t, const std::string&, const GameCentre::Done& done) { AnswerSoon(done, false); };
}

// Starting and logging in succeed whatever the arguments are, and the unread count is 0.
void SetUpSupport() {
  Support& support = Support::Current();
  support.initialise = [&support](const std::string&, const std::string&) { RaiseSoon(support.initialised); };
  support.logIn = [&support](const std::string&, const SupportProfile&) { RaiseSoon(support.loggedIn); };
  support.fetchUnreadCount = [&support] { RaiseSoon(support.messageArrived, R"({"msgCount":0})"); };
}

}  // namespace

// Call it before the game uses the services. A second call would replace the state with new flags,
// no login and a shop without products. Operations that no setup function assigns stay as they
// were.
void UseFriendlyServices() {
  SetUpStore();
  SetUpAds();
  SetUpConsent();
  SetUpMeasurement();
  SetUpAccounts();
  SetUpAppleServices();
  SetUpSupport();
}

}  // namespace Engine
