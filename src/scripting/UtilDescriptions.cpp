/*
 * Registers functions, small lambdas and two properties under the names by which scripts reach
 * them through Util. Describe runs the three private parts in turn on one TypeInfo, and each part
 * adds its entries in chained calls. Apart from the debug line and the lambdas, the entries point
 * to functions declared elsewhere, so their behaviour is changed there and not here. The strings
 * are what scripts look up: a C++ function may be renamed freely, but its string has to stay as it
 * is.
 */
#include "scripting/Util.h"

#include "core/account/LoginModel.h"
#include "core/cipher/Digests.h"
#include "core/clocks/FunctionTimes.h"
#include "core/device/DevicePaths.h"
#include "core/device/DeviceTexts.h"
#include "core/device/ScreenFit.h"
#include "core/scene/Effects.h"
#include "core/scene/NodeSearch.h"
#include "core/scene/NodeWork.h"
#include "core/scene/SortingOrder.h"
#include "core/text/Amounts.h"
#include "core/text/Parameters.h"
#include "core/text/Times.h"
#include "engine/device/Log.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"

using Engine::Node;
using Engine::Pick;

namespace {

// Puts a comma and a space after each value, the last one too: values with the texts a and b give
// "debug ===> a, b, ". An empty list logs the prefix alone.
void ShowDebugInfo(const std::vector<Engine::Value>& values) {
  std::string line = "debug ===> ";
  for (const Engine::Value& value : values) line += value.Text() + ", ";
  Engine::Log::Info(line);
}

}  // namespace

void Util::DescribeNodes(Engine::TypeInfo<Util>& type) {
  using Names = std::vector<std::string>;
  using Found = Engine::Dictionary<std::string, Node*>;
  // GetAllTrans is overloaded, so its bare address would be ambiguous; Pick names the signature
  // that each entry stands for. FindCameraForLayer keeps only the low five bits of the number,
  // which holds it within 0 to 31: 33 becomes 1, and -1 becomes 31.
  type.Property<&UI_root>("UI_root")
      .Method<&GetTrans>("GetTrans")
      .Method<&GetAllTransContains>("GetAllTransContains")
      .Method<Pick<void(Node*, const Names&, Found&)>(&GetAllTrans)>("GetAllTrans")
      .Method<Pick<std::vector<Node*>(Node*, std::string_view)>(&GetAllTrans)>("GetAllTrans")
      .Method<&IsInExcludeList>("IsInExcludeList")
      .Method<&IsChild>("IsChild")
      .Method<&GetHierarchy>("GetHierarchy")
      .Method<&GetChildCount>("GetChildCount")
      // The first active camera that draws an engine layer, or nil.
      .Method<[](int32_t layer) { return Engine::Camera::ForLayer(layer & 31); }>("FindCameraForLayer");

  // Both forms of AddChild share one name for scripts, and differ in whether they take one node or
  // two. The spellings ReStartAnimtor and GetAnimtorLength are part of what scripts call, so
  // correcting a string here would break the scripts that use it.
  type.Method<Pick<Node*(Node*)>(&AddChild)>("AddChild")
      .Method<Pick<Node*(Node*, Node*)>(&AddChild)>("AddChild")
      .Method<&SetActive>("SetActive")
      .Method<&SetActiveSelf>("SetActiveSelf")
      .Method<&SetActiveChildren>("SetActiveChildren")
      .Method<&GetActive>("GetActive")
      .Method<&SetLayer>("SetLayer")
      .Method<&RealAdjustSortingOrder>("RealAdjustSortingOrder")
      .Method<&AdjustSortingOrder>("AdjustSortingOrder")
      .Method<&AdjustRenderQueue>("AdjustRenderQueue")
      .Method<&AdaptParticles>("AdaptParticles")
      .Method<&ReStartAnimtor>("ReStartAnimtor")
      .Method<&GetAnimtorLength>("GetAnimtorLength")
      // Has no effect.
      .Method<[](std::string_view, int32_t, bool) {}>("ChangeWindowPos");
}

void Util::DescribeTexts(Engine::TypeInfo<Util>& type) {
  type.Method<&TimeFormat>("TimeFormat")
      .Method<&SecToHMS>("SecToHMS")
      .Method<&SecToHM>("SecToHM")
      .Method<&SecToDHMS>("SecToDHMS")
      .Method<&SecToString>("SecToString")
      .Method<&UnixTimeToDateTime>("UnixTimeToDateTime")
      .Method<&SecToYMDHMS>("SecToYMDHMS")
      .Method<&SecTo24HM>("SecTo24HM")
      .Method<&SecTo24HMS>("SecTo24HMS")
      .Method<&GetHourTime>("GetHourTime")
      .Method<&GetMonthDayTime>("GetMonthDayTime")
      .Method<&GetYearMonthDayTime>("GetYearMonthDayTime")
      .Method<&GetMonthDayTimeTelve>("GetMonthDayTimeTelve")
      .Method<&GetFormatTime>("GetFormatTime")
      .Method<&GetTimeString>("GetTimeString");

  // The lambda settles the argument type of GetMd5: this entry takes bytes, whatever other forms
  // the C++ function has.
  type.Method<&LongValueToString>("LongValueToString")
      .Method<&LongValueToCommaString>("LongValueToCommaString")
      // The vector with each number rounded; halves go to the even neighbour.
      .Method<&Core::Round>("Round")
      .Method<&RandomRange>("RandomRange")
      .Method<&Core::Max>("Max")
      .Method<&Core::Min>("Min")
      // The MD5 digest of the bytes, in hexadecimal digits.
      .Method<[](const Engine::Bytes& bytes) { return GetMd5(bytes); }>("GetMd5");

  // ShowDebugInfo stands in the unnamed namespace above, so this entry is the only way to reach it
  // from outside.
  type.Method<&AddParam>("AddParam")
      .Method<&AddParamList>("AddParamList")
      .Method<&GetParamList>("GetParamList")
      .Method<&GetIapInstantIdByItemName>("GetIapInstantIdByItemName")
      .Method<&GetIapProjectIdByItemName>("GetIapProjectIdByItemName")
      .Method<&GetCurLanguageString>("GetCurLanguageString")
      .Method<&ShowDeltaTime>("ShowDeltaTime")
      // Writes the values to the log, in one line.
      .Method<&ShowDebugInfo>("ShowDebugInfo");
}

void Util::DescribeDevice(Engine::TypeInfo<Util>& type) {
  // The property fileAccess has a getter that returns a constant; the device is not asked about
  // its permissions.
  type.Method<&GetDeviceId>("GetDeviceId")
      .Method<&GetAdvertiseId>("GetAdvertiseId")
      .Method<&GetRealAdvertiseId>("GetRealAdvertiseId")
      .Method<&CleanCacheIdfa>("CleanCacheIdfa")
      .Method<&GetDevice>("GetDevice")
      .Method<&GetOS>("GetOS")
      .Method<&GetGPU>("GetGPU")
      .Method<&GetCPU>("GetCPU")
      .Method<&CheckGpuInstance>("CheckGpuInstance")
      .Method<&CheckHSR>("CheckHSR")
      .Method<&CheckAPIVersion>("CheckAPIVersion")
      .Method<&GetAndroidSdkLevel>("GetAndroidSdkLevel")
      .Method<&GetiOSDeviceType>("GetiOSDeviceType")
      .Method<&IsIpad>("IsIpad")
      .Method<&GetPlatform>("GetPlatform")
      .Method<&GetStore>("GetStore")
      // Always true: the game may read and write files.
      .Property<[] { return true; }>("fileAccess");

  // The paths are methods, so a script has to call them, unlike the properties UI_root and
  // fileAccess, which it reads by name.
  type.Method<&GetPersistentDataPath>("GetPersistentDataPath")
      .Method<&GetProtocolPath>("GetProtocolPath")
      .Method<&GetStreamingAssetsPath>("GetStreamingAssetsPath")
      .Method<&GetAssetPath>("GetAssetPath");
}

// The three parts fill the same TypeInfo, so their names share one space. A name occurs twice only
// where two overloads are meant, as with GetAllTrans and AddChild; check a new name against all
// three parts.
void Util::Describe(Engine::TypeInfo<Util>& type) {
  DescribeNodes(type);
  DescribeTexts(type);
  DescribeDevice(type);
}
