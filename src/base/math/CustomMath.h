#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace MavoGame {

// Rotations by whole degrees, as the simulation makes them, and small text formats of the fight's tables.
class CustomMath {
 public:
  // Fixed-point numbers from a written-out table: the simulation asks no library for a sine.
  static int64_t GetSin(int32_t tAngle);
  static int64_t GetCos(int32_t tAngle);
  static float GetSinLua(int32_t tAngle);
  static float GetCosLua(int32_t tAngle);
  // Wraps to -180..180, both ends included.
  static int32_t ClampAngle(int32_t tAngle);

  static std::string GetSize(int64_t size);  // "1.5MB" of a count of bytes
  // Parses a text like "1_0.5_-3"; zero unless it has three parts, FormatError for a part that is not a number.
  static Engine::Vector3 GetVector3(std::string_view pos);
  static std::string Vectro3ToStr(Engine::Vector3 v3);

  static void Describe(Engine::TypeInfo<CustomMath>& type);
};

}  // namespace MavoGame
