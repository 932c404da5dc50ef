#include "core/account/LoginModel.h"
#include "core/device/DeviceIdentity.h"
#include "core/device/DevicePaths.h"
#include "core/device/DeviceProfile.h"
#include "core/device/DeviceTexts.h"
#include "core/device/PostProcessingManager.h"
#include "core/device/ScreenFit.h"
#include "engine/device/Application.h"
#include "engine/values/TypeInfo.h"
#include "scripting/MVUtil.h"

using Engine::Application;

void MVUtil::DescribeDevice(Engine::TypeInfo<MVUtil>& type) {
  type.Method<&IsIOS>("IsIOS")
      .Method<&IsAndroid>("IsAndroid")
      // Always 0: this is no iOS device.
      .Method<[] { return 0; }>("GetiOSVersion")
      .Method<&IsiPhoneX>("IsiPhoneX")
      .Method<&IPhoneXAdaptHeight>("IPhoneXAdaptHeight")
      .Method<&IsSupportUniweb>("IsSupportUniweb");

  type.Method<&GetAndroidAdaptHeight>("GetAndroidAdaptHeight")
      .Method<&GetAdaptHeight>("GetAdaptHeight")
      .Method<&IsHighScreen>("IsHighScreen")
      .Method<&GetScreenSafeArea>("GetScreenSafeArea")
      // Whether characters of the scene cast flat shadows, on devices that draw them. The game's window doesn't.
      .Method<[](bool isOpen) { PostProcessingManager::OpenPlannrShadow = isOpen; }>("SetPlannerShadow");

  // The identifier here is the advertising one; a device without it gives its own.
  constexpr auto getIdentifier = [] { return DeviceIdentity::Current().GetIdfa(); };
  type.Method<&GetDevice>("GetDevice")
      .Method<&GetOS>("GetOS")
      // The advertising identifier, or the device's own when there is none. May be empty.
      .Method<getIdentifier>("GetDeviceId")
      // The advertising identifier, or the device's own when there is none. May be empty.
      .Method<getIdentifier>("GetAdvertiseId")
      // The number of the device's language, as LoginModel.GetLangId gives it.
      .Method<[] { return LoginModel::GetLangId(Application::current.systemLanguage); }>("GetSystemLanguageId")
      .Method<&GetCurLanguageString>("GetCurLanguageString");

  type.Method<&IsLowProfileDevice>("IsLowProfileDevice")
      .Method<&IsMediumProfileDevice>("IsMediumProfileDevice")
      .Method<&IsHighProfileDevice>("IsHighProfileDevice")
      .Method<&DeviceLowMemSize>("DeviceLowMemSize")
      .Method<&IsLowMemSizeDevice>("IsLowMemSizeDevice")
      .Method<&IsMidMemSizeDevice>("IsMidMemSizeDevice")
      .Method<&IsHighMemSizeDevice>("IsHighMemSizeDevice")
      .Method<&TextureSupportCompress>("TextureSupportCompress")
      .Method<&CheckAdCacheCount>("CheckAdCacheCount");

  // The folder of an editor's test data.
  type.Method<[] { return Application::current.dataPath + "/ResourceDev/TestData/ByteData/"; }>("GetEditorDataTestPath")
      // The folder of the files that were installed with the game.
      .Method<[] { return Application::current.streamingAssetsPath; }>("GetStreamassetPath")
      .Method<&GetPersistentDataPath>("GetPersistentDataPath")
      .Method<&GetProtocolDataPath>("GetProtocolPath");
}
