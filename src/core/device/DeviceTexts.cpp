/*
 * Collects the texts that describe the device, and escapes and decodes text for URLs. Most answers
 * are read afresh from Device::current, but the processor line and the identifiers are kept in
 * Known after the first lookup. Text meant for an address goes through ForAddress and then
 * EscapeUrl, while names such as the graphics card's are returned raw.
 */
#include "core/device/DeviceTexts.h"

#include <optional>

#include "core/device/DeviceIdentity.h"
#include "core/device/ExportFunction.h"
#include "core/device/RequestParameters.h"
#include "core/settings/Const.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/phone/JavaObject.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Characters.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

using Engine::Device;

namespace {

// Cached at the first use. The identifiers stay until the cache is cleared.
struct Known {
  // No value means not looked up yet; an empty string is an answer that was found and kept.
  std::optional<std::string> cpu, deviceId, idfa;
};

Known& GetKnown() {
  return Engine::FreshState<Known>();
}

std::string ForAddress(std::string_view text) {
  std::string plain(text.empty() ? "none" : text);
  for (char& character : plain) {
    // Done before the escaping, so that a space ends up as "_" and not as "%20": "Pixel 7" becomes
    // "Pixel_7".
    if (character == ' ' || character == '\n' || character == '\r') character = '_';
  }
  return EscapeUrl(plain);
}

std::string Escape(std::string_view text, std::string_view kept) {
  std::string escaped;
  // Works on bytes, so a UTF-8 character of several bytes gets one escape for each: "é" becomes
  // "%C3%A9".
  for (const char character : text) {
    const bool isPlain = (character >= '0' && character <= '9') || (character >= 'A' && character <= 'Z') ||
                         (character >= 'a' && character <= 'z') || kept.find(character) != kept.npos;
    if (isPlain) {
      escaped += character;
    } else {
      // Where char is signed, bytes from 128 on are negative and would index outside the digits
      // without this cast.
      const auto byte = static_cast<uint8_t>(character);
      escaped += {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    }
  }
  return escaped;
}

std::string FindProcessor() {
  // Release builds leave before the file is touched.
  if (Const::IS_RELEASE) return "null_cpu";
  try {
    const std::string text = Engine::Files::ReadText("/proc/cpuinfo");
    for (const std::string_view line : Engine::Split(text, "\n")) {
      // The search ignores case, but the first matching line is returned as it was written.
      if (Engine::ToLower(line).find("hardware") != std::string::npos) return std::string(line);
    }
  } catch (const Engine::Error& error) {
    // A file that cannot be read is only logged; the function then ends with the same "null_cpu"
    // as when no line matches.
    Engine::Log::Error("[GetCPU] fail:" + error.MadeAt().Text());
  }
  return "null_cpu";
}

}  // namespace

std::string GetDevice() {
  // Without a comma, find gives npos and substr keeps the whole name.
  return ForAddress(std::string_view(Device::current.model).substr(0, Device::current.model.find(',')));
}

std::string GetOS() {
  return ForAddress(Device::current.operatingSystem);
}

std::string GetGPU() {
  return Device::current.graphicsName;
}

std::string GetCPU() {
  std::optional<std::string>& cpu = GetKnown().cpu;
  // A failed lookup is kept as well, so the file is not read again for each call.
  if (!cpu) {
    cpu = FindProcessor();
    Engine::Log::Error("[GetCPU] succeed:" + *cpu);
  }
  return *cpu;
}

std::string CheckGpuInstance() {
  return Engine::ToText(Device::current.supportsInstancing);
}

std::string CheckHSR() {
  return Engine::ToText(Device::current.removesHiddenSurfaces);
}

std::string CheckAPIVersion() {
  return Device::current.graphicsVersion;
}

std::string GetTextureCopy() {
  std::vector<std::string> names;
  for (const Engine::EnumMember& kind : Engine::EnumOf<Engine::TextureCopy>().Members()) {
    // Each kind is one or more bits of the device's value. A member with the number 0 never
    // matches, which is why "None" is supplied below.
    if (kind.number & static_cast<int64_t>(Device::current.textureCopy)) names.push_back(kind.name);
  }
  return names.empty() ? "None" : Engine::Join(names, ", ");
}

int32_t GetAndroidSdkLevel() {
  return Engine::JavaObject::Class("android.os.Build$VERSION").Call("SDK_INT").Get<int32_t>();
}

bool IsSupportUniweb() {
  // Level 21, the first that passes, is Android 5.0.
  return GetAndroidSdkLevel() > 20;
}

bool GetiOSDeviceType(int32_t& family, int32_t& number) {
  family = number = 0;
  const std::string_view model(Device::current.model);
  int32_t place = 0;
  for (const std::string_view name : {"iPhone", "iPad", "iPod"}) {
    ++place;
    if (!model.starts_with(name)) continue;
    family = place;
    // Cuts at the comma and then drops the name: "iPad7,11" becomes "iPad7", then "7", which gives
    // family 2 and number 7. If the rest is no number, the result is false although family is
    // already set.
    const auto read = Engine::ReadInt32(model.substr(0, model.find(',')).substr(name.size()));
    number = read.value_or(0);
    return read.has_value();
  }
  return false;
}

std::string GetDeviceId() {
  std::optional<std::string>& id = GetKnown().deviceId;
  if (!id) id = DeviceIdentity::Current().GetIdfa();
  // The replacement is stored in the cache too, so later calls keep returning it, even after
  // CleanCacheIdfa, which clears only idfa.
  if (id->empty()) id = Device::current.uniqueId;
  return *id;
}

std::string GetRealAdvertiseId() {
  std::optional<std::string>& idfa = GetKnown().idfa;
  // An empty answer is kept like any other until CleanCacheIdfa drops it.
  if (!idfa) idfa = DeviceIdentity::Current().GetIdfa();
  return *idfa;
}

void CleanCacheIdfa() {
  // Must come before GetRealAdvertiseId below, which would otherwise return the old value.
  GetKnown().idfa.reset();
  ExportFunction::CleanCacheIdfa();
  RequestParameters::Current().UpdateStaticParamJson("real_idfa", GetRealAdvertiseId());
}

std::string StringToUri(std::string_view address) {
  // "%" is not among the kept characters, so text that is already escaped is escaped again: "%20"
  // becomes "%2520".
  return Escape(address, "-_.~;/?:@&=+$,#[]!*'()");
}

std::string EscapeUrl(std::string_view value) {
  // Here "a/b?" becomes "a%2Fb%3F".
  return Escape(value, "-_.~");
}

std::string UnescapeUrl(std::string_view text) {
  return Engine::RepairText(Engine::UrlDecode(text));
}
