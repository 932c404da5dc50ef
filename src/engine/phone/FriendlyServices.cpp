#include "engine/phone/FriendlyServices.h"

#include "engine/device/Device.h"
#include "engine/phone/AccountSignIn.h"
#include "engine/phone/AdMediation.h"
#include "engine/phone/Analytics.h"
#include "engine/phone/AppleServices.h"
#include "engine/phone/Attribution.h"
#include "engine/phone/ConsentDialog.h"
#include "engine/phone/SocialNetwork.h"
#include "engine/phone/Store.h"
#include "engine/phone/Support.h"

namespace Engine {
namespace {

// Services answer with the next frame, as real ones never do inside the call.
template <class Receiver, class... Parts>
void AnswerSoon(const Receiver& receiver, Parts... parts) {
  Post([receiver, parts...] { receiver(parts...); });
}
template <class... Args>
void RaiseSoon(const ServiceEvent<Args...>& event, std::type_identity_t<Args>... args) {
  Post([&event, args...] { event(args...); });
}

std::function<bool()> Is(const std::shared_ptr<bool>& flag) {
  return [flag] { return *flag; };
}

// Sells everything at one price, and forgets it with the end of the program.
void SetUpStore() {
  Store& store = Store::Current();
  const auto products = std::make_shared<std::vector<StoreProduct>>();
  store.addProduct = [products](const std::string& id, ProductType type) {
    StoreProduct product;
    product.id = product.title = id;
    product.type = type;
    product.priceText = "$1.00";
    product.price = 1;
    product.currency = "USD";
    products->push_back(product);
  };
  store.initialise = [&store] { RaiseSoon(store.ready); };
  store.products = [products] { return *products; };
  store.purchase = [&store, products, count = 0](const std::string& id) mutable {
    for (StoreProduct product : *products) {
      if (product.id != id) continue;
      product.transactionId = "desktop-" + std::to_string(DateTime::UtcNow().Ticks()) + "-" + std::to_string(++count);
      const PurchaseRecord record{id, product.transactionId, product.transactionId, DateTime::UtcNow(), 0};
      RaiseSoon(store.delivered, StorePurchase{product, {record}});
    }
  };
  store.restore = [](const Callback<void(bool)>& done) { AnswerSoon(done, true); };
}

// It has no advertisements.
void SetUpAds() {
  constexpr int32_t kNothingToShow = 204;
  AdMediation& ads = AdMediation::Current();
  const auto isReady = std::make_shared<bool>(false);
  ads.isInitialised = Is(isReady);
  ads.initialise = [&ads, isReady] {
    *isReady = true;
    RaiseSoon(ads.initialised);
  };
  ads.region = [isReady] { return *isReady ? std::optional(ConsentRegion::Other) : std::nullopt; };
  ads.loadInterstitial = [&ads](const std::string& unit) {
    RaiseSoon(ads.interstitialLoadFailed, unit, kNothingToShow);
  };
}

void SetUpConsent() {
  ConsentDialog& dialog = ConsentDialog::Current();
  const auto isReady = std::make_shared<bool>(false);
  dialog.isInitialised = Is(isReady);
  dialog.initialise = [isReady](const ConsentOptions&, const ConsentDialog::Ready& ready, const auto&) {
    *isReady = true;
    AnswerSoon(ready, ConsentNeed{false, "US"});
  };
  dialog.showFirstLayer = [](const Callback<void(ConsentAnswer)>& dismissed) {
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
}

// Everybody is the same player, who has no friends and sends nothing.
void SetUpAccounts() {
  AccountSignIn& account = AccountSignIn::Current();
  const auto isConfigured = std::make_shared<bool>(false);
  account.isConfigured = Is(isConfigured);
  account.configure = [isConfigured](const SignInOptions&) { *isConfigured = true; };
  account.signIn = [](const Callback<void(std::optional<SignInTask>)>& ended) {
    const std::string& id = Device::current.uniqueId;
    AnswerSoon(ended, SignInTask{.isCompleted = true, .user = {.id = id, .displayName = "Player", .idToken = id}});
  };

  SocialNetwork& network = SocialNetwork::Current();
  const auto isReady = std::make_shared<bool>(false);
  const auto token = std::make_shared<std::optional<AccessToken>>();
  network.isInitialised = Is(isReady);
  network.initialise = [isReady](const Callback<void()>& done) {
    *isReady = true;
    AnswerSoon(done);
  };
  network.isLoggedIn = [token] { return token->has_value(); };
  network.accessToken = [token] { return *token; };
  network.logIn = [token](const std::vector<std::string>& permissions, const SocialNetwork::Answer& answer) {
    *token = AccessToken{Device::current.uniqueId, Device::current.uniqueId, permissions};
    AnswerSoon(answer, SocialAnswer{.text = "{}", .token = **token});
  };
  network.logOut = network.clearAccessToken = [token] { token->reset(); };
  network.askGraph = [](GraphMethod, const std::string&, const SocialNetwork::Answer& answer) {
    AnswerSoon(answer, SocialAnswer{.text = R"({"name":"Player","data":[]})"});
  };
  const SocialAnswer cancelled{.isCancelled = true};
  network.shareLink = [=](const std::string&, const SocialNetwork::Answer& answer) { AnswerSoon(answer, cancelled); };
  network.sendAppRequest = [=](const AppRequest&, const SocialNetwork::Answer& answer) {
    AnswerSoon(answer, cancelled);
  };
}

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

void SetUpSupport() {
  Support& support = Support::Current();
  support.initialise = [&support](const std::string&, const std::string&) { RaiseSoon(support.initialised); };
  support.logIn = [&support](const std::string&, const SupportProfile&) { RaiseSoon(support.loggedIn); };
  support.fetchUnreadCount = [&support] { RaiseSoon(support.messageArrived, R"({"msgCount":0})"); };
}

}  // namespace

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
