#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Small settings that outlive the program, kept in preferences.json in the data folder. Each frame that has changed
// some ends with one write, so whatever ends the program later loses none. Keys stay for years. A value of another kind
// than asked for reads as missing.
class Preferences {
 public:
  // Whether a value is stored under the key.
  static bool Has(std::string_view key);
  // The whole number that SetInt stored under the key, or `missing`.
  static int32_t GetInt(std::string_view key, int32_t missing = 0);
  // The number that SetFloat stored under the key, or `missing`.
  static float GetFloat(std::string_view key, float missing = 0);
  // The text that SetText stored under the key, or `missing`.
  static std::string GetText(std::string_view key, const std::string& missing = "");
  // Stores a whole number under the key. It is there again after a restart.
  static void SetInt(std::string_view key, int32_t value);
  // Stores a number under the key. It is there again after a restart.
  static void SetFloat(std::string_view key, float value);
  // Stores a text under the key. It is there again after a restart.
  static void SetText(std::string_view key, const std::string& value);
  // Forgets the value under the key.
  static void Delete(std::string_view key);
  // Writes what has changed since the last call. The frame loop does so at the end of each frame.
  static void Save();
  // Saves, drops the cache and reads the file at the next use, as after a restart.
  static void ReadAgain();

  static void Describe(TypeInfo<Preferences>& type);
};

}  // namespace Engine
