/*
 * Builds the script binding of the ads service: each Describe tells the engine which members of
 * its type scripts may reach and under what names, and DescribeAds hands the types to the class
 * registry. Most members are bound directly by pointer, while small adapters stand in where a
 * script needs another shape than the native one, such as one setter for each event, a replaceable
 * shared manager, or ids looked up by key. The quoted names are what scripts call, so a C++ member
 * can be renamed freely as long as its string stays. Bases are linked explicitly, which lets a
 * concrete generator go where the manager's constructor wants the interface.
 */
#include "services/module.h"

#include "core/cipher/Secrets.h"
#include "engine/values/Fields.h"
#include "services/ads/AdvertisementConfig.h"
#include "services/ads/AdvertisementUtils.h"
#include "services/ads/MaxSDKUtil.h"
#include "services/ads/SingletonAdvertisementAdapter.h"
#include "services/ads/VideoAdvertisementManager.h"

namespace {

// Turns the single SetListener(event, handler) into one function per event. The event is a
// template argument, so each instantiation has its own address and a script passes only the
// handler. It returns nothing, so these setters can't be chained, unlike those of the manager.
template <IVideoAdvertisement::Event Event>
void SetAdListener(IVideoAdvertisement& advertisement, IVideoAdvertisement::Handler handler) {
  advertisement.SetListener(Event, std::move(handler));
}

// The setter, and the field as hidden state, so that the collector frees a manager whose callback refers to it.
template <auto Field>
void DescribeWaterfallListener(Engine::TypeInfo<VideoAdvertisementManager>& type, std::string_view setter) {
  using Listener = std::remove_cvref_t<decltype(std::declval<VideoAdvertisementManager>().*Field)>;
  // The field is registered under its own C++ name, while scripts use the separate setter string.
  // A listener added to the manager without this registration would form a cycle that the
  // collector can't see: manager, callback, and back to the manager.
  type.State<Field>(Engine::MemberName<Field>()).Hidden();
  // The lambda gets the manager as its first argument, so it looks like a method to scripts. Field
  // is a template argument and needs no capture.
  type.Extension<[](VideoAdvertisementManager& manager, Listener listener) {
    // Assignment replaces the former listener, so each of these events has one listener at a time,
    // and the last setter call wins.
    manager.*Field = std::move(listener);
    // Returning the manager lets a script chain several setters in one expression.
    return &manager;
  }>(setter);
}

}  // namespace

// Binds the advertisement interface: its plain methods first, then eight setters that all end in
// SetListener and differ only in the event fixed at compile time. A new event needs its own line
// here before scripts can listen to it.
void IVideoAdvertisement::Describe(Engine::TypeInfo<IVideoAdvertisement>& type) {
  using A = IVideoAdvertisement;
  type.Method<&A::Load>("Load")
      .Method<&A::Show>("Show")
      .Method<&A::IsLoaded>("IsLoaded")
      .Method<&A::IsPerformed>("IsPerformed")
      .Method<&A::IsDestroyed>("IsDestroyed")
      .Method<&A::IsSingleton>("IsSingleton")
      .Method<&A::SetIntTag>("SetIntTag")
      .Method<&A::GetIntTag>("GetIntTag")
      .Method<&A::GetName>("GetName")
      .Method<&A::HaveServerCallback>("HaveServerCallback")
      .Method<&A::IsServerVerificationEnable>("IsServerVerificationEnable")
      .Method<&A::GetInvalidTime>("GetInvalidTime")
      .Method<&A::ForceDestroy>("ForceDestroy");
  // Called when it can be shown.
  type.Extension<&SetAdListener<Event::LoadSucceeded>>("SetOnLoadSuccessfullyListener")
      // Called with the reason when it could not be loaded.
      .Extension<&SetAdListener<Event::LoadFailed>>("SetOnLoadFailedListener")
      // Called when the player has seen it.
      .Extension<&SetAdListener<Event::PerformCompleted>>("SetOnAdvertisementPerformCompletedListener")
      // Called with the reason when it could not be shown.
      .Extension<&SetAdListener<Event::PerformFailed>>("SetOnAdvertisementPerformFailedListener")
      // Called when the player taps it.
      .Extension<&SetAdListener<Event::Clicked>>("SetOnAdvertisementClickListener")
      // Called when the game's server has confirmed that it was seen.
      .Extension<&SetAdListener<Event::ServerVerifySucceeded>>("SetOnServerVerifySuccessfullyListener")
      // Called with the reason when the game's server has not confirmed it.
      .Extension<&SetAdListener<Event::ServerVerifyFailed>>("SetOnServerVerifyFailedListener")
      // Called when it has expired.
      .Extension<&SetAdListener<Event::Invalid>>("SetOnAdvertisementInvalidListener");
}

void BaseVideoAdvertisement::Describe(Engine::TypeInfo<BaseVideoAdvertisement>& type) {
  type.Base<IVideoAdvertisement>().Field<&VALID_TIME_INFINITE>("VALID_TIME_INFINITE");
}

// Has a constructor without arguments, whereas neither of its two bases registers one here.
void InvalidAdvertisement::Describe(Engine::TypeInfo<InvalidAdvertisement>& type) {
  type.Base<BaseVideoAdvertisement>().Constructor<>();
}

void AdvertisementUtils::AdvertisementHelper::Describe(Engine::TypeInfo<AdvertisementHelper>& type) {
  using H = AdvertisementHelper;
  type.Base<Engine::Component>()
      .Method<&H::Post>("Post")
      .Method<&H::IsRunInMainThread>("IsRunInMainThread")
      .Method<&H::AddOnApplicationPauseEvent>("AddOnApplicationPauseEvent")
      .Method<&H::RemoveOnApplicationPauseEvent>("RemoveOnApplicationPauseEvent");
}

void AdvertisementUtils::Describe(Engine::TypeInfo<AdvertisementUtils>& type) {
  // AvoidLuaException is a template, so the empty angle brackets pick one instantiation whose
  // address can be bound.
  type.Method<&GetCurrentTimestamp>("GetCurrentTimestamp")
      .Method<&GetSceneObject>("GetSceneObject")
      .Method<&GetHelper>("GetHelper")
      .Method<&CheckAndInvokeCallback>("CheckAndInvokeCallback")
      .Defaults("")
      .Method<&AvoidLuaException<>>("AvoidLuaException");
}

void AdvertisementAdvancedSettings::Describe(Engine::TypeInfo<AdvertisementAdvancedSettings>& type) {
  using S = AdvertisementAdvancedSettings;
  // No names are given here, so they come from the members themselves: renaming one of these
  // fields also renames it for the scripts.
  Engine::DescribeFields<&S::LoadTimeoutInterval, &S::IsDisableGeneratorIfLoadFailed,
                         &S::DisableIntervalWhileLoadFailed>(type);
  // Hands out the address and not a copy, so a script that writes a field changes the very object
  // that Instance() refers to. There is no setter, so the object itself can't be exchanged.
  type.Property<[] { return &Instance(); }>("Instance");
}

void IVideoAdvertisementGenerator::Describe(Engine::TypeInfo<IVideoAdvertisementGenerator>& type) {
  using G = IVideoAdvertisementGenerator;
  type.Method<&G::Generate>("Generate")
      .Method<&G::SetAsTest>("SetAsTest")
      .Method<&G::Disable>("Disable")
      .Method<&G::Enable>("Enable")
      .Method<&G::IsEnable>("IsEnable");
}

void BaseVideoAdvertisementGenerator::Describe(Engine::TypeInfo<BaseVideoAdvertisementGenerator>& type) {
  using G = BaseVideoAdvertisementGenerator;
  type.Base<IVideoAdvertisementGenerator>()
      .Method<&G::GetTestPlacementId>("GetTestPlacementId")
      .Method<&G::IsDefine>("IsDefine")
      .Method<&G::GetPlacementId>("GetPlacementId")
      .Method<&G::IsTest>("IsTest");
}

// Defaults applies to the entry just before it, here the constructor: two strings are enough, and
// the node is then null. An entry inserted between the two would take the default away from the
// constructor.
void FacebookVideoAdvertisementGenerator::Describe(Engine::TypeInfo<FacebookVideoAdvertisementGenerator>& type) {
  type.Base<BaseVideoAdvertisementGenerator>()
      .Constructor<std::string, std::string, Engine::Node*>()
      .Defaults(nullptr)
      .Method<&FacebookVideoAdvertisementGenerator::EnableServerVerification>("EnableServerVerification");
}

// The two constructors take only strings, so the number of arguments alone decides between them:
// two or four.
void GoogleVideoAdvertisementGenerator::Describe(Engine::TypeInfo<GoogleVideoAdvertisementGenerator>& type) {
  using std::string;
  type.Base<BaseVideoAdvertisementGenerator>()
      .Constructor<string, string>()
      .Constructor<string, string, string, string>()
      .Method<&GoogleVideoAdvertisementGenerator::SetTestDeviceId>("SetTestDeviceId")
      .Method<&GoogleVideoAdvertisementGenerator::EnableServerVerification>("EnableServerVerification");
}

// Only the base is described. After, the manager reference and the retry handle stay native, so
// scripts can't start or cancel the manager's waits through this component.
void VideoAdvertisementManager::HelpBehavior::Describe(Engine::TypeInfo<HelpBehavior>& type) {
  type.Base<Engine::Component>();
}

// Reading Instance yields a shared_ptr copy, so the reader shares ownership. Writing null clears
// it; any other manager must already be held by a shared_ptr, or shared_from_this throws.
// Replacing it ends the old manager only if nobody else holds it. Neither constructor has
// defaults, so scripts pass the node explicitly, null for the shared one. CHECK_OFFSET is 600'000
// ms, or ten minutes: an advertisement valid for 3'600'000 ms is due for replacement after
// 3'000'000.
void VideoAdvertisementManager::Describe(Engine::TypeInfo<VideoAdvertisementManager>& type) {
  using M = VideoAdvertisementManager;
  // A list object and a Lua table both arrive as the first form.
  type.Constructor<std::vector<Generator>, Engine::Node*, int32_t>()
      .Constructor<Generator, Engine::Node*, int32_t>()
      .Property<[] { return Instance(); },
                [](M* manager) { Instance() = manager ? manager->shared_from_this() : nullptr; }>("Instance")
      .Field<&CHECK_OFFSET>("CHECK_OFFSET")
      .Method<&M::Load>("Load")
      .Method<&M::IsLoaded>("IsLoaded")
      .Method<&M::Show>("Show")
      .Method<&M::Stop>("Stop")
      .Method<&M::IsStopped>("IsStopped")
      .Method<&M::IsShowing>("IsShowing")
      .Method<&M::GetCurrentLoadedAdvertisementPriority>("GetCurrentLoadedAdvertisementPriority")
      .Method<&M::EnableRetry>("EnableRetry")
      .Method<&M::DisableGeneratorByPriority>("DisableGeneratorByPriority")
      .Method<&M::EnableGeneratorByPriority>("EnableGeneratorByPriority")
      .Method<&M::IsGeneratorEnable>("IsGeneratorEnable");
  // The helper deduces each callback's signature from the field, so this listener takes four
  // arguments and the next one none, without repeating the types here.
  DescribeWaterfallListener<&M::mOnLoadAdvertisementFailedListener>(type, "SetOnLoadAdvertisementFailedListener");
  DescribeWaterfallListener<&M::mOnNoAdvertisementAvailableListener>(type, "SetOnNoAdvertisementAvailableListener");
  DescribeWaterfallListener<&M::mOnLoadAdvertisementSuccessfullyListener>(type,
                                                                          "SetOnLoadAdvertisementSuccessfullyListener");
  // This field and the two after it share the type PriorityListener, so the compiler can't notice
  // when a field is paired with the wrong setter name.
  DescribeWaterfallListener<&M::mOnAdvertisementPerformCompleteListener>(type,
                                                                         "SetOnAdvertisementPerformCompleteListener");
  DescribeWaterfallListener<&M::mOnAdvertisementPerformFailedListener>(type, "SetOnAdvertisementPerformFailedListener");
  DescribeWaterfallListener<&M::mOnAdvertisementClickListener>(type, "SetOnAdvertisementClickListener");
}

void ISingletonAdvertisementListener::Describe(Engine::TypeInfo<ISingletonAdvertisementListener>& type) {
  using L = ISingletonAdvertisementListener;
  type.Method<&L::OnLoadSuccessfully>("OnLoadSuccessfully")
      .Method<&L::OnLoadFailed>("OnLoadFailed")
      .Method<&L::OnAdvertisementPerformCompleted>("OnAdvertisementPerformCompleted")
      .Method<&L::OnAdvertisementPerformFailed>("OnAdvertisementPerformFailed")
      .Method<&L::OnAdvertisementInvalid>("OnAdvertisementInvalid")
      .Method<&L::OnAdvertisementClicked>("OnAdvertisementClicked");
}

void SingletonAdvertisement::Describe(Engine::TypeInfo<SingletonAdvertisement>& type) {
  // Both bases are linked, so a script can use one object as an advertisement and also pass it
  // where a singleton listener is expected.
  type.Base<BaseVideoAdvertisement>()
      .Base<ISingletonAdvertisementListener>()
      .Property<&SingletonAdvertisement::PlacementId>("PlacementId");
}

void SingletonAdvertisementAdapter::AdapterHelper::Describe(Engine::TypeInfo<AdapterHelper>& type) {
  using H = AdapterHelper;
  type.Base<Engine::Component>()
      .State<&H::Name>("Name")
      .Property<&H::IsDestroy>("IsDestroy")
      .Method<&H::PostDelayed>("PostDelayed")
      .Defaults(nullptr)
      .Method<&H::CancelTask>("CancelTask")
      .Method<&H::CancelAllTask>("CancelAllTask");
}

void SingletonAdvertisementAdapter::Describe(Engine::TypeInfo<SingletonAdvertisementAdapter>& type) {
  using A = SingletonAdvertisementAdapter;
  // Pick spells out the signature, because the address of an overloaded name is ambiguous by
  // itself. Remove is bound without it, so giving Remove a second overload would stop this line
  // from compiling.
  type.Base<ISingletonAdvertisementListener>()
      .Method<Engine::Pick<void(const Advertisement&)>(&A::Load)>("Load")
      .Method<Engine::Pick<void(const Advertisement&)>(&A::Show)>("Show")
      .Method<Engine::Pick<bool(const Advertisement&)>(&A::IsLoaded)>("IsLoaded")
      .Method<&A::Remove>("Remove");
}

// The lookups sit inside the getters, so they run when a script reads a property and not while the
// type is described. Android and iOS ids are separate properties, and the script chooses between
// them.
void AdvertisementConfig::Describe(Engine::TypeInfo<AdvertisementConfig>& type) {
  type.Property<[] { return Secrets::Get("identifiers.adNetworks.first.android"); }>("FirstNetworkAndroidAppId")
      .Property<[] { return Secrets::Get("identifiers.adNetworks.first.ios"); }>("FirstNetworkIosAppId")
      .Property<[] { return Secrets::Get("identifiers.adNetworks.second.android"); }>("SecondNetworkAndroidAppId")
      .Property<[] { return Secrets::Get("identifiers.adNetworks.second.ios"); }>("SecondNetworkIosAppId")
      .Property<[] { return Secrets::Get("identifiers.adNetworks.third.android"); }>("ThirdNetworkAndroidAppId")
      .Property<[] { return Secrets::Get("identifiers.adNetworks.third.ios"); }>("ThirdNetworkIosAppId");
}

void GoogleMobileAdsConfig::Describe(Engine::TypeInfo<GoogleMobileAdsConfig>& type) {
  type.Property<[] { return Secrets::Get("identifiers.adNetworks.google.android"); }>("AndroidAppId")
      .Property<[] { return Secrets::Get("identifiers.adNetworks.google.ios"); }>("IosAppId");
}

// The methods are bound by unqualified address, which works only for static members, so no object
// is needed to call them. The interstitial id comes from a function of the class, the other ids
// straight from a key lookup. Init has null defaults for its last two parameters,
// ShowInterstitialAd for its last.
void MaxSDKUtil::Describe(Engine::TypeInfo<MaxSDKUtil>& type) {
  type.Property<&InterstitialAdUnitId>("InterstitialAdUnitId")
      .Property<[] { return Secrets::Get("identifiers.adMediation.rewarded"); }>("RewardedAdUnitId")
      .Property<[] { return Secrets::Get("identifiers.adMediation.rewardedInterstitial"); }>(
          "RewardedInterstitialAdUnitId")
      .Property<[] { return Secrets::Get("identifiers.adMediation.banner"); }>("BannerAdUnitId")
      .Property<[] { return Secrets::Get("identifiers.adMediation.mediumRectangle"); }>("MRecAdUnitId")
      .Method<&Init>("Init")
      .Defaults(nullptr, nullptr)
      .Method<&UnInit>("UnInit")
      .Method<&SetUserId>("SetUserId")
      .Method<&SetInterstitialAdCallback>("SetInterstitialAdCallback")
      .Method<&LoadInterstitial>("LoadInterstitial")
      .Method<&ShowInterstitialAd>("ShowInterstitialAd")
      .Defaults(nullptr);
}

// Adds each type described above, with bases ahead of the types derived from them; keep that order
// when inserting one. A Describe without a line here is not registered by this function.
void DescribeAds(Engine::ClassRegistry& registry) {
  registry.Add<IVideoAdvertisement>();
  registry.Add<BaseVideoAdvertisement>();
  registry.Add<InvalidAdvertisement>();
  registry.Add<AdvertisementUtils>();
  registry.Add<AdvertisementUtils::AdvertisementHelper>();
  registry.Add<AdvertisementAdvancedSettings>();
  registry.Add<IVideoAdvertisementGenerator>();
  registry.Add<BaseVideoAdvertisementGenerator>();
  registry.Add<FacebookVideoAdvertisementGenerator>();
  registry.Add<GoogleVideoAdvertisementGenerator>();
  registry.Add<VideoAdvertisementManager>();
  registry.Add<VideoAdvertisementManager::HelpBehavior>();
  registry.Add<ISingletonAdvertisementListener>();
  registry.Add<SingletonAdvertisement>();
  registry.Add<SingletonAdvertisementAdapter>();
  registry.Add<SingletonAdvertisementAdapter::AdapterHelper>();
  registry.Add<AdvertisementConfig>();
  registry.Add<GoogleMobileAdsConfig>();
  registry.Add<MaxSDKUtil>();
}
