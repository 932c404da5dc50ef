/*
 * Describes the phone module's records, gestures, joystick and web view to the engine's type
 * system, and registers them. Each Describe function fills in the TypeInfo of its own type, and
 * DescribePhone adds the types to the registry. Plain records pass their members to
 * DescribeFields; classes with behaviour spell out names, methods and accessors one by one. A new
 * type needs both a description and a line in DescribePhone.
 */
#include "engine/phone/module.h"

#include "engine/phone/AccountSignIn.h"
#include "engine/phone/Analytics.h"
#include "engine/phone/AppleServices.h"
#include "engine/phone/Attribution.h"
#include "engine/phone/ConsentDialog.h"
#include "engine/phone/Gesture.h"
#include "engine/phone/Joystick.h"
#include "engine/phone/SocialNetwork.h"
#include "engine/phone/Store.h"
#include "engine/phone/Support.h"
#include "engine/phone/WebView.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

// The records that go to and from outside services.
void StoreProduct::Describe(TypeInfo<StoreProduct>& type) {
  // The members are template arguments, so renaming or removing one stops the build here, but a
  // new member has to be added to the list by hand. The same holds for the other records below.
  DescribeFields<&StoreProduct::id, &StoreProduct::type, &StoreProduct::title, &StoreProduct::description,
                 &StoreProduct::priceText, &StoreProduct::price, &StoreProduct::currency, &StoreProduct::isAvailable,
                 &StoreProduct::transactionId, &StoreProduct::receipt>(type);
}
void PurchaseRecord::Describe(TypeInfo<PurchaseRecord>& type) {
  // The state is described as a plain number, not as an enum, so its readers compare it with the
  // values listed at the field.
  DescribeFields<&PurchaseRecord::productId, &PurchaseRecord::orderId, &PurchaseRecord::token, &PurchaseRecord::time,
                 &PurchaseRecord::state, &PurchaseRecord::mark>(type);
}
void StorePurchase::Describe(TypeInfo<StorePurchase>& type) {
  // Both members are built from described records: one StoreProduct, and a list of PurchaseRecord
  // that may be empty.
  DescribeFields<&StorePurchase::product, &StorePurchase::records>(type);
}
void ConsentOptions::Describe(TypeInfo<ConsentOptions>& type) {
  DescribeFields<&ConsentOptions::settingsId, &ConsentOptions::mediates, &ConsentOptions::isDebug>(type);
}
void ConsentNeed::Describe(TypeInfo<ConsentNeed>& type) {
  DescribeFields<&ConsentNeed::shouldCollect, &ConsentNeed::countryCode>(type);
}
void ServiceConsent::Describe(TypeInfo<ServiceConsent>& type) {
  DescribeFields<&ServiceConsent::templateId, &ServiceConsent::isGranted>(type);
}
void ConsentAnswer::Describe(TypeInfo<ConsentAnswer>& type) {
  DescribeFields<&ConsentAnswer::interaction, &ConsentAnswer::services>(type);
}
void AttributionOptions::Describe(TypeInfo<AttributionOptions>& type) {
  DescribeFields<&AttributionOptions::appToken, &AttributionOptions::isProduction, &AttributionOptions::isVerbose,
                 &AttributionOptions::mayHideLog, &AttributionOptions::sendsInBackground,
                 &AttributionOptions::opensDeferredLinks, &AttributionOptions::socialAppId>(type);
}
void AttributionParameter::Describe(TypeInfo<AttributionParameter>& type) {
  DescribeFields<&AttributionParameter::name, &AttributionParameter::value>(type);
}
void AttributionEvent::Describe(TypeInfo<AttributionEvent>& type) {
  DescribeFields<&AttributionEvent::token, &AttributionEvent::parameters, &AttributionEvent::revenue,
                 &AttributionEvent::currency, &AttributionEvent::transactionId>(type);
}
void PartnerOption::Describe(TypeInfo<PartnerOption>& type) {
  DescribeFields<&PartnerOption::partner, &PartnerOption::name, &PartnerOption::value>(type);
}
void AccessToken::Describe(TypeInfo<AccessToken>& type) {
  // The permissions are a list of strings, while the other two are single strings.
  DescribeFields<&AccessToken::text, &AccessToken::userId, &AccessToken::permissions>(type);
}
void SocialAnswer::Describe(TypeInfo<SocialAnswer>& type) {
  // The token is a whole AccessToken inside the answer, so an answer without a log-in still has
  // one, with empty text. The picture is a reference to a texture and may be unset.
  DescribeFields<&SocialAnswer::error, &SocialAnswer::isCancelled, &SocialAnswer::text, &SocialAnswer::token,
                 &SocialAnswer::picture>(type);
}
void AppRequest::Describe(TypeInfo<AppRequest>& type) {
  // Recipients and filters are lists of strings; data is one string, so anything with a structure
  // must be turned into text first.
  DescribeFields<&AppRequest::message, &AppRequest::title, &AppRequest::data, &AppRequest::recipients,
                 &AppRequest::filters>(type);
}
void SignInOptions::Describe(TypeInfo<SignInOptions>& type) {
  DescribeFields<&SignInOptions::webClientId, &SignInOptions::asksEmail, &SignInOptions::asksIdToken>(type);
}
void AccountUser::Describe(TypeInfo<AccountUser>& type) {
  DescribeFields<&AccountUser::id, &AccountUser::displayName, &AccountUser::email, &AccountUser::authCode,
                 &AccountUser::idToken>(type);
}
void SignInTask::Describe(TypeInfo<SignInTask>& type) {
  DescribeFields<&SignInTask::isCompleted, &SignInTask::isCancelled, &SignInTask::isFaulted, &SignInTask::error,
                 &SignInTask::user>(type);
}
void AppleAnswer::Describe(TypeInfo<AppleAnswer>& type) {
  DescribeFields<&AppleAnswer::errorCode, &AppleAnswer::error, &AppleAnswer::credential, &AppleAnswer::userId,
                 &AppleAnswer::givenName, &AppleAnswer::email, &AppleAnswer::idToken>(type);
}
void CredentialAnswer::Describe(TypeInfo<CredentialAnswer>& type) {
  DescribeFields<&CredentialAnswer::errorCode, &CredentialAnswer::error, &CredentialAnswer::state>(type);
}
void LocalPlayer::Describe(TypeInfo<LocalPlayer>& type) {
  DescribeFields<&LocalPlayer::id, &LocalPlayer::userName, &LocalPlayer::isAuthenticated>(type);
}
void AnalyticsParameter::Describe(TypeInfo<AnalyticsParameter>& type) {
  DescribeFields<&AnalyticsParameter::name, &AnalyticsParameter::value>(type);
}
void SupportProfile::Describe(TypeInfo<SupportProfile>& type) {
  // The custom data is described as one string, so whoever fills it in supplies finished JSON
  // rather than a table.
  DescribeFields<&SupportProfile::userName, &SupportProfile::serverId, &SupportProfile::tags,
                 &SupportProfile::customData>(type);
}

void Gesture::Describe(TypeInfo<Gesture>& type) {
  // Names are given as text here, so renaming a member in C++ leaves the described name as it was.
  // The last three have a getter and no setter: state and positions are read from outside, not
  // assigned.
  type.Field<&Gesture::area>("area")
      .Field<&Gesture::runsWithOthers>("runsWithOthers")
      .State<&Gesture::updated>("updated")
      .Property<&Gesture::State>("state")
      .Property<&Gesture::StartPosition>("startPosition")
      .Property<&Gesture::Position>("position");
}

void TapGesture::Describe(TypeInfo<TapGesture>& type) {
  // It has no members of its own to describe; area, state and the rest come from Gesture through
  // Base. The constructor without arguments is described here and not at Gesture, so it is this
  // kind that is created.
  type.Base<Gesture>().Constructor<>();
}

void PanGesture::Describe(TypeInfo<PanGesture>& type) {
  // Described just as TapGesture is; whatever both kinds share belongs in Gesture's description,
  // so that it isn't written twice.
  type.Base<Gesture>().Constructor<>();
}

void Gestures::Describe(TypeInfo<Gestures>& type) {
  // AllowsNil stands directly behind Remove in the chain, so a new method must not be put between
  // the two.
  type.Method<&Gestures::Add>("Add").Method<&Gestures::Remove>("Remove").AllowsNil().Method<&Gestures::IsRunning>(
      "IsRunning");
}

void Joystick::Describe(TypeInfo<Joystick>& type) {
  // The pan is given by a getter alone, while background, knob and reach are described as fields.
  type.Field<&Joystick::background>("background")
      .Field<&Joystick::knob>("knob")
      .Field<&Joystick::reach>("reach")
      .State<&Joystick::executed>("executed")
      .Property<&Joystick::Pan>("pan");
}

void WebView::Describe(TypeInfo<WebView>& type) {
  // The address has only a getter, as a page is changed through Load, which also sets the loading
  // state. The frame has a getter and a setter, but they aren't mirror images: after Follow,
  // reading it gives the node's rectangle in pixels, and writing it ends the following. FollowLink
  // and FinishPage are left out because they are the browser's to call.
  type.OnePerNode()
      .Method<&WebView::Follow>("Follow")
      .Property<&WebView::Frame, &WebView::SetFrame>("frame")
      .State<&WebView::hasSpinner>("hasSpinner")
      .State<&WebView::background>("background")
      .Method<&WebView::Load>("Load")
      .Method<&WebView::Reload>("Reload")
      .Property<&WebView::Address>("address")
      .Method<&WebView::AddScheme>("AddScheme")
      .Method<&WebView::Close>("Close")
      .State<&WebView::messageReceived>("messageReceived")
      .State<&WebView::pageFinished>("pageFinished")
      .State<&WebView::shouldClose>("shouldClose");
}

// Adds the types of this module to the registry that the caller owns. Records come first, then
// classes with behaviour, then types that have no Describe function in this module.
void DescribePhone(ClassRegistry& registry) {
  registry.Add<StoreProduct>();
  registry.Add<PurchaseRecord>();
  // It comes after StoreProduct and PurchaseRecord, which it holds. Keep a record behind the ones
  // it is made of; AccessToken and SocialAnswer follow the same order.
  registry.Add<StorePurchase>();
  registry.Add<ConsentOptions>();
  registry.Add<ConsentNeed>();
  registry.Add<ServiceConsent>();
  registry.Add<ConsentAnswer>();
  registry.Add<AttributionOptions>();
  registry.Add<AttributionParameter>();
  registry.Add<AttributionEvent>();
  registry.Add<PartnerOption>();
  registry.Add<AccessToken>();
  registry.Add<SocialAnswer>();
  registry.Add<AppRequest>();
  registry.Add<SignInOptions>();
  registry.Add<AccountUser>();
  registry.Add<SignInTask>();
  registry.Add<AppleAnswer>();
  registry.Add<CredentialAnswer>();
  registry.Add<LocalPlayer>();
  registry.Add<AnalyticsParameter>();
  registry.Add<SupportProfile>();

  // The base comes before TapGesture and PanGesture, whose descriptions name it.
  registry.Add<Gesture>();
  registry.Add<TapGesture>();
  registry.Add<PanGesture>();
  registry.Add<Gestures>();
  registry.Add<Joystick>();
  registry.Add<WebView>();

  // ProductType is an enum and so can't have a Describe member; it is registered because
  // StoreProduct has a described field of that type.
  registry.Add<ProductType>();
  registry.Add<GestureState>();
  registry.Add<AnalyticsConsent>();
  registry.Add<ConsentStatus>();
}

}  // namespace Engine
