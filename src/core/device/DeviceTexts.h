#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What the game tells its server and its logs of the device. The answers of this build to questions of the platform are
// fixed, whatever it runs on.
constexpr bool IsIOS() {
  return false;
}
constexpr bool IsAndroid() {
  return true;
}
constexpr bool IsiPhoneX() {
  return false;
}
constexpr int32_t IPhoneXAdaptHeight() {
  return 88;
}
constexpr const char* GetPlatform() {
  return "android";
}
constexpr const char* GetStore() {
  return "google";
}

// These two are URL-escaped.
std::string GetDevice();  // the model, without what follows a comma
std::string GetOS();
std::string GetGPU();
std::string GetCPU();            // only builds in development look it up
std::string CheckGpuInstance();  // "True" or "False", like the next one
std::string CheckHSR();
std::string CheckAPIVersion();
std::string GetTextureCopy();  // "Basic, Copy3D" for what it can copy, or "None"
int32_t GetAndroidSdkLevel();
bool IsSupportUniweb();  // web pages inside the game

// Of "iPhone12,1" the family 1 and the number 12; iPads are family 2, iPods 3. False for every other model.
bool GetiOSDeviceType(int32_t& family, int32_t& number);

// The advertising identifier, or the device's own when there is none.
std::string GetDeviceId();
inline std::string GetAdvertiseId() {
  return GetDeviceId();
}
std::string GetRealAdvertiseId();  // may be empty
// Asks for it again, and tells the server with the next request.
void CleanCacheIdfa();

// Percent-encoding for URLs. The first function keeps the characters that are reserved in URLs.
std::string StringToUri(std::string_view address);
std::string EscapeUrl(std::string_view value);
// Decodes percent escapes. Invalid ones stay as they are.
std::string UnescapeUrl(std::string_view text);
