#pragma once

#include <string>

#include "engine/values/TypeInfoFwd.h"

// A device id of the game's own, kept in a file: the advertising id, else a UUID made of the Android id, else a random
// one. Only the debug menu shows it. A failed Java call gives the empty text, which is not cached.
class MavoUDID {
 public:
  static constexpr const char* UDID_FILE_PATH = "mavoudid.txt";

  // The id, which is made at the first call.
  static std::string GetUDID();
  // The advertising identifier.
  static std::string GetIDFA();
  // The id that Android has given to the device.
  static std::string GetAndroidID();
  // The device's Android id in the form of a UUID.
  static std::string GetAndroidIDToUUID();
  // Another one at each call.
  static std::string GenerateRandomUUID();

  // The path of a file in the data folder.
  static std::string GetLocalPath(const std::string& fileName);
  static std::string ReadLocalFile(const std::string& filePath);
  // Replaces a file of the data folder. Does nothing when the data is empty.
  static void WriteLocalFile(const std::string& filePath, const std::string& data);

  static void Describe(Engine::TypeInfo<MavoUDID>& type);
};
