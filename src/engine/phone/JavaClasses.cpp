// The classes that the game asks the phone's Java side for, as a desktop answers.

#include <algorithm>

#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/phone/JavaControl.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

using Arguments = JavaObject::Arguments;
using Classes = std::vector<JavaObject>;

// Makes a method that ignores its arguments and gives the same answer at each call.
JavaObject::Method Always(Value answer) {
  return [answer = std::move(answer)](const Arguments&) { return answer; };
}
Value Nothing(const Arguments&) {
  return {};
}

// The device's network traffic since boot, without the loopback interface.
Value CountTraffic(const std::string& counter) {
  const std::string networks = "/sys/class/net";
  // The sum is 64 bits wide and stays 0 where the folder does not exist.
  int64_t bytes = 0;
  if (!Files::FolderExists(networks)) return bytes;
  for (const std::string& name : Files::ListFolders(networks)) {
    const std::string file = networks + "/" + name + "/statistics/" + counter;
    // A counter that is missing or does not read as a number adds 0, so the other interfaces still
    // count.
    if (name != "lo" && Files::Exists(file)) bytes += ReadInt64(Trim(Files::ReadText(file))).value_or(0);
  }
  return bytes;
}

Value ReadTemperature(const Arguments&) {
  const std::string sensor = "/sys/class/thermal/thermal_zone0/temp";  // in thousandths
  // A reading of 45500 gives 45.5, and a missing or unreadable sensor gives 0.
  return Files::Exists(sensor) ? ReadInt32(Trim(Files::ReadText(sensor))).value_or(0) / 1000.0f : 0.0f;
}

// Groups the digits 8-4-4-4-12.
std::string ToUuid(std::string digits) {
  // Shorter ids are filled up with zeros at the end and longer ones are cut, so the places below
  // always exist.
  digits.resize(32, '0');
  // Goes from back to front, because each dash shifts what follows it. "abcd" becomes
  // "abcd0000-0000-0000-0000-000000000000".
  for (const size_t place : {20, 16, 12, 8}) digits.insert(place, "-");
  return digits;
}

JavaObject MakeActivity() {
  // Every name gets the identifier 1 and every identifier the same text, so looking up a name and
  // then its text works for any name.
  const JavaObject resources("android.content.res.Resources",
                             {{"getIdentifier", Always(1)}, {"getString", Always("desktop")}});
  // The package name is read when the method is called, not when the activity is made.
  return {"android.app.Activity", {{"getResources", Always(resources)}, {"getPackageName", [](const Arguments&) {
                                                                           return Value(Application::current.packageId);
                                                                         }}}};
}

// Takes the second argument as the listener and calls it before returning, so the caller must be
// ready for the answer during its own call. With fewer than two arguments at() throws, and a null
// listener or one without OnCallback gives a JavaError.
Value ShowPolicy(const Arguments& arguments) {
  // Nobody is there to read it, so it is closed at once.
  JavaObject::From(arguments.at(1)).Call("OnCallback");
  return {};
}

Classes MakeClasses() {
  // Reads the id at each call, so the table may be built before the id is known.
  const auto deviceId = [](const Arguments&) { return Value(Device::current.uniqueId); };
  // Returns the caller's own default, the second argument, as if nothing had ever been stored. A
  // call without a default throws.
  const JavaObject preferences("android.content.SharedPreferences",
                               {{"getString", [](const Arguments& arguments) { return arguments.at(1); }}});
  // This is the object that "<init>" of the class with the same name returns below. The two are
  // separate: the class has only "<init>", the object only getCountryCode.
  const JavaObject country("com.mavo.sundrake.mvcountrycode.AcquireCountryCode", {{"getCountryCode", Always("US")}});
  return {
      {"game.Player", {{"currentActivity", Always(MakeActivity())}}},
      {"android.os.Build$VERSION",
       {{"SDK_INT", [](const Arguments&) { return Value(Device::current.androidSdkLevel); }}}},
      {"android.preference.PreferenceManager", {{"getDefaultSharedPreferences", Always(preferences)}}},
      {"com.mavo.corvlib.AndroidDeviceInfo",
       {{"RegisterTempEvent", Nothing},
        {"StartGetPssThread", Nothing},
        {"GetPSS", [](const Arguments&) { return Value(static_cast<int32_t>(MemoryUse::Read().allocated / 1024)); }},
        {"GetCPUTemp", ReadTemperature},
        {"GetRxBytes", [](const Arguments&) { return CountTraffic("rx_bytes"); }},
        {"GetTxBytes", [](const Arguments&) { return CountTraffic("tx_bytes"); }}}},
      {"com.mavo.mvdeviceid.MVUDID",
       {{"GetIDFA", Always("")},
        {"GetAndroidID", deviceId},
        {"GetAndroidIDToUUID", [](const Arguments&) { return Value(ToUuid(Device::current.uniqueId)); }},
        {"GenerateRandomUUID",
         [](const Arguments&) { return Value(Trim(Files::ReadText("/proc/sys/kernel/random/uuid"))); }}}},
      {"com.mavo.sundrake.mvcountrycode.AcquireCountryCode", {{"<init>", Always(country)}}},
      {"mavo.android.notification.GooglePlayServiceProxy",
       {{"IsGooglePlayServicescEnable", Always(false)}, {"GetIdfa", Always("")}}},
      {"com.mavo.application.MVCmpUtil",
       {{"SetUrl", Nothing}, {"SetSDKKey", Nothing}, {"SetContent", Nothing}, {"ShowPolicyPop", ShowPolicy}}},
  };
}

Classes& AllClasses() {
  struct Known {
    // The initialiser fills the table whenever a Known is made, so it never starts out empty.
    Classes classes = MakeClasses();
  };
  return FreshState<Known>().classes;
}

}  // namespace

void JavaControl::SetClass(const JavaObject& javaClass) {
  // Removing the old entry first keeps names unique, so FindClass can stop at the first match.
  RemoveClass(javaClass.ClassName());
  AllClasses().push_back(javaClass);
}

void JavaControl::RemoveClass(std::string_view name) {
  // An unknown name changes nothing.
  std::erase_if(AllClasses(), [&](const JavaObject& one) { return one.ClassName() == name; });
}

JavaObject JavaControl::FindClass(std::string_view name) {
  const Classes& classes = AllClasses();
  const auto found = std::ranges::find(classes, name, &JavaObject::ClassName);
  // The null object tests as false, which JavaObject::Class turns into a JavaError.
  return found == classes.end() ? nullptr : *found;
}

}  // namespace Engine
