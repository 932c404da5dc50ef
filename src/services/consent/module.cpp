/*
 * Describes the consent classes to the engine's type registry under names given as text.
 * DescribeConsent adds the types, and the Describe methods list their fields and methods. Where a
 * C++ method hands back a second value through a reference, a small lambda stands in and passes
 * that value as an extra result. Overloads are chosen by their full signature.
 */
#include "services/module.h"

#include "engine/values/Fields.h"
#include "services/consent/AppTrackingTransparency.h"
#include "services/consent/CmpUtil.h"
#include "services/consent/PrivacyAlert.h"
#include "services/consent/Tcf.h"

// The names are given as text, so renaming a C++ method leaves its registered name as it is.
// Default arguments are no part of a function pointer's type, so they are repeated with Defaults
// right after their method: CmpTrackLog's true must be kept equal to the one in the header.
void CmpUtil::Describe(Engine::TypeInfo<CmpUtil>& type) {
  type.Field<&EXPIRE_TIME>("EXPIRE_TIME")
      .Property<&OriginDateTime>("OriginDateTime")
      .Method<&NeedShowCmp>("NeedShowCmp")
      .Method<&GetHasShownCmp>("GetHasShownCmp")
      .Method<&SetHasShownCmp>("SetHasShownCmp")
      .Method<&IsInEu>("IsInEu")
      .Method<&CanReShowCmp>("CanReShowCmp")
      .Method<&IsConsentExpired>("IsConsentExpired")
      .Method<&GetLastShowCmpTime>("GetLastShowCmpTime")
      .Method<&SaveLastShowCmpTime>("SaveLastShowCmpTime")
      .Method<&InitCmp>("InitCmp")
      .Method<&ReShowCmp>("ReShowCmp")
      .Defaults(nullptr)
      .Method<&ShowPolicyPop>("ShowPolicyPop")
      .Method<&LateApplyConsent>("LateApplyConsent")
      .Method<&SetSDKNonEea>("SetSDKNonEea")
      .Method<&SetSDKAllConsent>("SetSDKAllConsent")
      .Method<&CmpTrackLog>("CmpTrackLog")
      .Defaults(true)
      .Method<&PrivacyTrackLog>("PrivacyTrackLog")
      .Method<&CmpLog>("CmpLog")
      .Method<&GetNativeTcString>("GetNativeTcString")
      .Method<&DateTimeToUnixMs>("DateTimeToUnixMs")
      .Method<&UnixMsToDateTime>("UnixMsToDateTime");
  // The time is the second result.
  type.Method<[](std::optional<std::string> tcString, Engine::Value& result) {
    Engine::DateTime time;
    // Without a string the device's own one is read. A given but empty string is not replaced by
    // it and simply yields false. Both overloads set the time before they can fail, so the second
    // result is valid in either case.
    const bool isRead = tcString ? GetConsentLastUpdatedTime(*tcString, time) : GetConsentLastUpdatedTime(time);
    result = Engine::Conversion<Engine::DateTime>::To(time);
    return isRead;
  }>("GetConsentLastUpdatedTime");
}

void PrivacyAlert::LinkItem::Describe(Engine::TypeInfo<LinkItem>& type) {
  Engine::DescribeFields<&LinkItem::startIndex, &LinkItem::endIndex, &LinkItem::label, &LinkItem::url>(type);
}

void PrivacyAlert::Describe(Engine::TypeInfo<PrivacyAlert>& type) {
  Engine::DescribeFields<&onClickButton, &onClickLink>(type);
  // ParseText fills a list through a reference, so the lambda returns the plain text and hands the
  // list over as the second result. The positions in it belong to the text passed in, not to the
  // one returned.
  type.Method<&Show>("Show").Method<[](std::string_view text, Engine::Value& result) {
    std::vector<LinkItem> items;
    const std::string plain = ParseText(text, items);
    result = Engine::Conversion<std::vector<LinkItem>>::To(items);
    return plain;
  }>("ParseText");
}

void AppTrackingTransparency::AppTrackingCallBackData::Describe(Engine::TypeInfo<AppTrackingCallBackData>& type) {
  type.Constructor<>().Field<&AppTrackingCallBackData::statusCode>("statusCode");
}

void AppTrackingTransparency::Describe(Engine::TypeInfo<AppTrackingTransparency>& type) {
  type.Constructor<>()
      .State<&_requestCallback>("_requestCallback")
      .Hidden()
      .Property<&status>("status")
      .Method<&RequestAppTrackingAuthorization>("RequestAppTrackingAuthorization")
      .Method<&CanAppTrack>("CanAppTrack");
}

namespace MV::Tcf {

// Encode has two overloads, and its bare name would not say which one is meant, so Pick names the
// signature. Both are registered under the same name and differ in their arguments.
void BriefBase64Converter::Describe(Engine::TypeInfo<BriefBase64Converter>& type) {
  type.Method<Engine::Pick<std::string(const Engine::Bytes&)>(&Encode)>("Encode")
      .Method<Engine::Pick<std::string(const Engine::Bytes&, int32_t, int32_t)>(&Encode)>("Encode")
      .Method<&Decode>("Decode");
}

// The three forms of ReadBits share one name. The one that takes a length is wrapped in a lambda,
// which turns its std::vector<bool> into an Engine::Array<bool>; the other two fill the caller's
// array in place.
void ConsentBitReader::Describe(Engine::TypeInfo<ConsentBitReader>& type) {
  using R = ConsentBitReader;
  type.Constructor<Engine::Bytes>()
      .Method<&R::ReadBit>("ReadBit")
      .Extension<[](R& reader, int32_t length) { return Engine::Array<bool>(reader.ReadBits(length)); }>("ReadBits")
      .Method<Engine::Pick<void(std::vector<bool>&)>(&R::ReadBits)>("ReadBits")
      .Method<Engine::Pick<void(std::vector<bool>&, int32_t, int32_t)>(&R::ReadBits)>("ReadBits")
      .Method<&R::ReadLong>("ReadLong")
      .Method<&R::ReadInt>("ReadInt")
      .Method<&R::ReadFib>("ReadFib");
}

}  // namespace MV::Tcf

// Nested types need lines of their own here, as LinkItem and AppTrackingCallBackData show:
// describing the outer class does not mention them.
void DescribeConsent(Engine::ClassRegistry& registry) {
  registry.Add<CmpUtil>();
  registry.Add<CmpUtil::ShowCmpState>();
  registry.Add<PrivacyAlert>();
  registry.Add<PrivacyAlert::LinkItem>();
  registry.Add<AppTrackingTransparency>();
  registry.Add<AppTrackingTransparency::AppTrackingCallBackData>();
  registry.Add<MV::Tcf::BriefBase64Converter>();
  registry.Add<MV::Tcf::ConsentBitReader>();
}
