#pragma once

#include <string>

#include "engine/values/TypeInfoFwd.h"

// A device id of the game's own, kept in a file: the advertising id, else a UUID made of the Android id, else a random
// one. Only the debug menu shows it. A failed Java call gives the empty text, which is not cached.
class MavoUDID {
 public:
  static constexpr const char* UDID_FILE_PATH = "mavoudid.txt";

  static std::string GetUDID();
  static std::string GetIDFA();
  static std::string GetAndroidID();
  static std::string GetAndroidIDToUUID();
  static std::string GenerateRandomUUID();

  // Files of the data folder.
  static std::string GetLocalPath(const std::string& fileName);
  static std::string ReadLocalFile(const std::string& filePath);
  static void WriteLocalFile(const std::string& filePath, const std::string& data);

  static void Describe(Engine::TypeInfo<MavoUDID>& type);
};
