#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What the game tells its server and its logs of the device. The answers of this build to questions of the platform are
// fixed, whatever it runs on.

// Always false.
constexpr bool IsIOS() {
  return false;
}
// Always true.
constexpr bool IsAndroid() {
  return true;
}
// Always false.
constexpr bool IsiPhoneX() {
  return false;
}
// The height of an iPhone's notch in pixels: 88.
constexpr int32_t IPhoneXAdaptHeight() {
  return 88;
}
// The kind of device: "android".
constexpr const char* GetPlatform() {
  return "android";
}
// The store that the game came from: "google".
constexpr const char* GetStore() {
  return "google";
}

// The device's model, without what follows a comma, escaped for URLs.
std::string GetDevice();
// The operating system, escaped for URLs.
std::string GetOS();
// The name of the graphics card.
std::string GetGPU();
std::string GetCPU();            // only builds in development look it up
std::string CheckGpuInstance();  // "True" when the graphics card can draw many copies of a mesh at once, else "False"
// "True" when the graphics card leaves hidden surfaces out by itself, else "False".
std::string CheckHSR();
// The graphics interface and its version.
std::string CheckAPIVersion();
std::string GetTextureCopy();  // "Basic, Copy3D" for what it can copy, or "None"
// The level of Android's programming interface, such as 28 for Android 9.
int32_t GetAndroidSdkLevel();
// Whether the device's Android can show web pages inside the game: from version 5 on.
bool IsSupportUniweb();

// Of "iPhone12,1" the family 1 and the number 12; iPads are family 2, iPods 3. False for every other model.
bool GetiOSDeviceType(int32_t& family, int32_t& number);

// The advertising identifier, or the device's own when there is none.
std::string GetDeviceId();
// The advertising identifier, or the device's own when there is none.
inline std::string GetAdvertiseId() {
  return GetDeviceId();
}
std::string GetRealAdvertiseId();  // may be empty
// Looks for the advertising identifier again if none was found yet, and tells the server with the next request.
void CleanCacheIdfa();

// Writes a text as a URL, with percent escapes. Characters that URLs reserve, such as "/" and "?", stay.
std::string StringToUri(std::string_view address);
// Writes a text as a part of a URL, with percent escapes, also for the characters that URLs reserve.
std::string EscapeUrl(std::string_view value);
// Decodes percent escapes. Invalid ones stay as they are.
std::string UnescapeUrl(std::string_view text);
