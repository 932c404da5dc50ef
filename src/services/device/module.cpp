/*
 * Tells the type registry what scripts may use of the device services. Each Describe lists the
 * members of one class under the names that scripts call, and DescribeServiceDevice adds the
 * classes to the registry. The names are plain strings, so renaming a C++ method doesn't change
 * them, and a member that isn't listed stays on the C++ side.
 */
#include "services/module.h"

#include "engine/values/TypeInfo.h"
#include "services/device/AIHelpUtil.h"
#include "services/device/AndroidSetting.h"
#include "services/device/DeepLinkExternalLib.h"
#include "services/device/MVCountryCode.h"
#include "services/device/MVJavaPureCallback.h"
#include "services/device/MavoUDID.h"
#include "services/device/NotificationUtil.h"
#include "services/device/ProxyDeepLinkManager.h"

void ProxyDeepLinkManager::Describe(Engine::TypeInfo<ProxyDeepLinkManager>& type) {
  // The KEY_ constants and TAG are not listed, so scripts have to write the key names themselves.
  type.Method<&Init>("Init").Method<&UnInit>("UnInit").Method<&OnGameLoadFinished>("OnGameLoadFinished");
}

// A script's bytes are a string, which cannot change: it gets the result back.
void RC4Crypto::Describe(Engine::TypeInfo<RC4Crypto>& type) {
  // The data is taken by value: Encode changes this copy, which is then returned. With a length of
  // 0 the bytes come back unchanged, and a range outside them throws as in C++.
  constexpr auto encode = [](const RC4Crypto& cipher, Engine::Bytes data, int32_t index, int32_t length) {
    cipher.Encode(data, index, length);
    return data;
  };
  // One lambda serves both names, because deciphering with RC4 is the same operation as
  // enciphering.
  type.Constructor<std::string_view>().Extension<encode>("Encode").Extension<encode>("Decode");
}

void DeepLinkExternalLib::Describe(Engine::TypeInfo<DeepLinkExternalLib>& type) {
  type.Method<&EncryptUrl>("EncryptUrl")
      .Method<&DecryptUrl>("DecryptUrl")
      .Method<&FromBase64String>("FromBase64String");
}

void AndroidSetting::Describe(Engine::TypeInfo<AndroidSetting>& type) {
  type.Method<&GetIdfa>("GetIdfa")
      .Method<&IsGooglePlayServiceEnabled>("IsGooglePlayServiceEnabled")
      .Method<&GetGoogleAppId>("GetGoogleAppId");
}

void MavoUDID::Describe(Engine::TypeInfo<MavoUDID>& type) {
  type.Method<&GetUDID>("GetUDID")
      .Method<&GetIDFA>("GetIDFA")
      .Method<&GetAndroidID>("GetAndroidID")
      .Method<&GetAndroidIDToUUID>("GetAndroidIDToUUID")
      .Method<&GenerateRandomUUID>("GenerateRandomUUID")
      .Method<&GetLocalPath>("GetLocalPath")
      .Method<&ReadLocalFile>("ReadLocalFile")
      .Method<&WriteLocalFile>("WriteLocalFile");
}

void MVCountryCode::Describe(Engine::TypeInfo<MVCountryCode>& type) {
  type.Method<&GetCountryCode>("GetCountryCode");
}

// Scripts can construct one from a callback and call it. Proxy isn't listed, since it makes an
// object for Java. The private field can be named here because Describe is a member of the class.
void MVJavaPureCallback::Describe(Engine::TypeInfo<MVJavaPureCallback>& type) {
  type.Constructor<Engine::Callback<void()>>()
      .State<&MVJavaPureCallback::_onCallback>("_onCallback")
      .Hidden()
      .Method<&MVJavaPureCallback::OnCallback>("OnCallback");
}

void AIHelpUtil::Describe(Engine::TypeInfo<AIHelpUtil>& type) {
  type.Method<&InitAIHelp>("InitAIHelp")
      .Method<&IsInitialized>("IsInitialized")
      .Method<&OpenAIHelp>("OpenAIHelp")
      .Method<&OpenAIHelpFAQ>("OpenAIHelpFAQ")
      .Method<&SetMsgCountCallback>("SetMsgCountCallback")
      .Method<&SetMsgCountInvokeWaitTime>("SetMsgCountInvokeWaitTime")
      .Method<&StartUnreadMessageCountPolling>("StartUnreadMessageCountPolling")
      .Method<&FetchUnreadMessageCount>("FetchUnreadMessageCount")
      .Method<&ExtractMsgCountRegex>("ExtractMsgCountRegex")
      .Method<&MessageCountArrivedCallback>("MessageCountArrivedCallback");
}

// RestartPolling gives this method's name to CallLater as a string, so the two strings have to
// change together.
void AIHelpBehaviour::Describe(Engine::TypeInfo<AIHelpBehaviour>& type) {
  type.Base<Engine::Component>().Method<&AIHelpBehaviour::UnreadMessageCountPolling>("UnreadMessageCountPolling");
}

// The counter is listed as a field, so scripts reach it directly as well as through
// ResetBadgeCount.
void NotificationUtil::Describe(Engine::TypeInfo<NotificationUtil>& type) {
  type.Field<&m_badge_num>("m_badge_num")
      .Method<&ServerNotification>("ServerNotification")
      .Method<&ServerNotificationFireBase>("ServerNotificationFireBase")
      .Method<&Notification>("Notification")
      .Method<&ResetBadgeNumber>("ResetBadgeNumber")
      .Method<&ResetBadgeCount>("ResetBadgeCount");
}

void NotiHelper::Describe(Engine::TypeInfo<NotiHelper>& type) {
  type.Base<Engine::Component>();
}

// A new class of this folder needs its own Describe and a line here before scripts can use it.
void DescribeServiceDevice(Engine::ClassRegistry& registry) {
  registry.Add<ProxyDeepLinkManager>();
  registry.Add<RC4Crypto>();
  registry.Add<DeepLinkExternalLib>();
  registry.Add<AndroidSetting>();
  registry.Add<MavoUDID>();
  registry.Add<MVCountryCode>();
  registry.Add<MVJavaPureCallback>();
  registry.Add<AIHelpUtil>();
  registry.Add<AIHelpBehaviour>();
  registry.Add<NotificationUtil>();
  registry.Add<NotiHelper>();
}
