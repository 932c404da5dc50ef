/*
 * Gives the members of the reporting types the names by which the engine's type registry knows
 * them. DescribeServiceReports adds the types, and the Describe methods list their members on the
 * TypeInfo they are handed. A name is a plain string beside a member pointer, so renaming the C++
 * member leaves the registered name as it was, and the two may differ. Overloads share one name
 * and are told apart by Pick or by a lambda with exact parameters.
 */
#include "services/module.h"

#include "engine/values/Fields.h"
#include "services/purchases/IapPurchaseInfo.h"
#include "services/reports/CrashReportAgentManager.h"
#include "services/reports/CrashReportManager.h"
#include "services/reports/FirebaseUtil.h"
#include "services/reports/StatAdjust.h"
#include "services/reports/StatFacebook.h"

using Engine::Pick;

void ReportAgentInitInfo::Describe(Engine::TypeInfo<ReportAgentInitInfo>& type) {
  using I = ReportAgentInitInfo;
  // The fields go in without name strings, unlike in the methods below. The constructor without
  // arguments works because the struct gives its fields default values.
  Engine::DescribeFields<&I::AgentType, &I::AppId, &I::IsRelease, &I::AppKey, &I::DeviceId>(type.Constructor<>());
}

// The registered names differ from the members': `message` is "Message" and `stack` is
// "StackTrace". Each ReadOnly belongs to the State just before it.
void CrashReportAgentManager::CustomException::Describe(Engine::TypeInfo<CustomException>& type) {
  type.State<&CustomException::message>("Message")
      .ReadOnly()
      .State<&CustomException::stack>("StackTrace")
      .ReadOnly()
      .Text<&CustomException::Text>();
}

// PrintLog and ReportException are each registered twice under one name. The lambda for
// ReportException fixes its first parameter to CustomException and lets the compiler choose the
// overload, while the three-text form is chosen by its signature with Pick.
void CrashReportAgentManager::Describe(Engine::TypeInfo<CrashReportAgentManager>& type) {
  using M = CrashReportAgentManager;
  using Text = const std::string&;
  type.State<&M::LuaStacktrace>("LuaStacktrace")
      .State<&M::ReportExceptionCallback>("ReportExceptionCallback")
      .Method<&M::Init>("Init")
      .Method<&M::UnInit>("UnInit")
      .Method<&M::InitWithInfo>("InitWithInfo")
      .Method<&M::UnregisterExceptionHandler>("UnregisterExceptionHandler")
      .Method<&M::SetCustomKey>("SetCustomKey")
      .Method<&M::SetUserId>("SetUserId")
      .Method<Pick<void(Text)>(&M::PrintLog)>("PrintLog")
      .Method<Pick<void(Text, const std::vector<Engine::Value>&)>(&M::PrintLog)>("PrintLog")
      .Method<[](const CustomException& error, Text title) { ReportException(error, title); }>("ReportException")
      .Method<Pick<void(Text, Text, std::optional<std::string>)>(&M::ReportException)>("ReportException")
      .Method<&M::GetLuaException>("GetLuaException");
}

// The lambdas narrow the error to CustomException, the type registered for Lua's errors. The one
// for NeedReportException must return, as its answer is the point of the call.
void CrashReportManager::Describe(Engine::TypeInfo<CrashReportManager>& type) {
  using LuaError = const CrashReportAgentManager::CustomException&;
  type.Method<&Init>("Init")
      .Method<&UnInit>("UnInit")
      .Method<[](LuaError error) { AddException(error); }>("AddException")
      .Method<[](LuaError error) { return NeedReportException(error); }>("NeedReportException")
      .Method<&ReportException>("ReportException");
}

void CrashReportHelper::Describe(Engine::TypeInfo<CrashReportHelper>& type) {
  type.Base<Engine::Component>();
}

// "FirebaseId" and "GetFirebaseId" reach the same function, one as a property and one as a method.
// LogEvent has two entries, for a name alone and for a name with a table.
void FirebaseUtil::Describe(Engine::TypeInfo<FirebaseUtil>& type) {
  type.Field<&CanLogEvent>("CanLogEvent")
      .Property<&GetFirebaseId>("FirebaseId")
      .Method<&Init>("Init")
      .Method<&IsAvailable>("IsAvailable")
      .Method<&IsInitFinished>("IsInitFinished")
      .Method<&GetFirebaseId>("GetFirebaseId")
      .Method<&GetFirebaseAppId>("GetFirebaseAppId")
      .Method<&GetTokenId>("GetTokenId")
      .Method<&SetConsent>("SetConsent")
      .Method<&SetReportAgentCallback>("SetReportAgentCallback")
      .Method<Pick<void(const std::string&)>(&LogEvent)>("LogEvent")
      .Method<Pick<void(const std::string&, const Engine::Table&)>(&LogEvent)>("LogEvent")
      .Method<&LogLogin>("LogLogin")
      .Method<&AnalyticsMeasurementWithEmail>("AnalyticsMeasurementWithEmail");
}

// A function pointer carries no default arguments, so the default of LogEvent's `valueToSum` is
// not part of what is registered here; the parameter's optional type still allows for no number.
void StatFacebook::Describe(Engine::TypeInfo<StatFacebook>& type) {
  type.Method<&Init>("Init")
      .Method<&SetFBLoginCallback>("SetFBLoginCallback")
      .Method<&GetFacebookAppId>("GetFacebookAppId")
      .Method<&GetFacebookClientToken>("GetFacebookClientToken")
      .Method<&LogEvent>("LogEvent")
      .Method<&LogPurchase>("LogPurchase");
}

// CustomEvent is a compile-time constant, so a small getter supplies it. "appToken" and
// "tokenDict" are properties backed by functions, which run when the property is read; "appToken"
// and "GetAppToken" share one.
void StatAdjust::Describe(Engine::TypeInfo<StatAdjust>& type) {
  type.Field<&IsWhiteListUser>("IsWhiteListUser")
      .Property<[] { return CustomEvent; }>("CustomEvent")
      .Property<&GetAppToken>("appToken")
      .Property<&tokenDict>("tokenDict")
      .Method<&Init>("Init")
      .Method<&UnInit>("UnInit")
      .Method<&InitAdjustDid>("InitAdjustDid")
      .Method<&GetAppToken>("GetAppToken")
      .Method<&GetAdjustDid>("GetAdjustDid")
      .Method<&TrackActionName>("TrackActionName")
      .Method<&TrackTokenName>("TrackTokenName")
      .Method<&TrackCustomEvent>("TrackCustomEvent")
      .Method<&TrackRevenueAction>("TrackRevenueAction")
      .Method<&TrackRevenueToken>("TrackRevenueToken");
}

// A new reporting type needs its own line here. CustomException has one although it is nested in
// CrashReportAgentManager, which is registered separately.
void DescribeServiceReports(Engine::ClassRegistry& registry) {
  registry.Add<ReportAgentType>();
  registry.Add<ReportAgentInitInfo>();
  registry.Add<CrashReportAgentManager>();
  registry.Add<CrashReportAgentManager::CustomException>();
  registry.Add<CrashReportManager>();
  registry.Add<CrashReportHelper>();
  registry.Add<FirebaseUtil>();
  registry.Add<StatFacebook>();
  registry.Add<StatAdjust>();
}
