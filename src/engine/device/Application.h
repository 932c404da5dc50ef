#pragma once

#include <cstdint>
#include <string>

#include "engine/device/SystemLanguage.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// What kind of device the program runs on.
enum class Platform : int32_t { Android, Ios, Desktop, Editor };
// How the device is connected to the internet.
enum class Reachability : int32_t { None, MobileData, LocalNetwork };

// The running program as the game sees it. The program's start fills it in; tests replace it.
struct Application {
  // The program's version.
  std::string version = "1.0.0";
  // The program's name in stores.
  std::string packageId = "game";
  // The version of the platform.
  std::string engineVersion = "1.0";
  // What kind of device the game believes it runs on.
  Platform platform = Platform::Android;
  // The game runs inside an editor; it never does here.
  bool isEditor = false;
  // The game runs; it always does here.
  bool isPlaying = true;

  std::string dataPath;             // what was installed: an archive or a folder
  std::string streamingAssetsPath;  // files shipped as they are; a folder, or jar:file://<archive>!/<folder>
  std::string persistentDataPath;   // what the game may write and finds again

  // The device's language.
  SystemLanguage systemLanguage = SystemLanguage::English;
  // How the device is connected, as a few seconds ago at most.
  Reachability reachability = Reachability::LocalNetwork;
  std::string clipboard;

  static Application current;

  // Ends the program after the next frame, in which components hear of it.
  static void Quit();
  // Asks the system to open a URL in whatever program handles it.
  static void OpenUrl(const std::string& address);

  static void Describe(TypeInfo<Application>& type);
};

}  // namespace Engine
