#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Small settings that outlive the program, kept in preferences.json in the data folder and written on each change.
// Keys stay for years. A value of another kind than asked for reads as missing.
class Preferences {
 public:
  static bool Has(std::string_view key);
  static int32_t GetInt(std::string_view key, int32_t missing = 0);
  static float GetFloat(std::string_view key, float missing = 0);
  static std::string GetText(std::string_view key, const std::string& missing = "");
  static void SetInt(std::string_view key, int32_t value);
  static void SetFloat(std::string_view key, float value);
  static void SetText(std::string_view key, const std::string& value);
  static void Delete(std::string_view key);
  // Drops the cache and reads the file at the next use, as after a restart.
  static void ReadAgain();

  static void Describe(TypeInfo<Preferences>& type);
};

}  // namespace Engine
