/*
 * Looks up sines and cosines of whole degrees in a fixed-point table where 65536 is 1, and formats
 * sizes and positions as short text, reading positions back. An angle goes through ClampAngle
 * first; then its sign and the quarter it lies in choose the table entry and the sign of the
 * result. The Lua variants convert that same result to float.
 */
#include "base/math/CustomMath.h"

#include <array>
#include <cstdlib>

#include "base/math/FixedMath.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace MavoGame {
namespace {

// From 0 to 90 degrees, truncated to thousandths before they were scaled.
constexpr std::array<int32_t, 91> kSines = {
    0,     1114,  2228,  3407,  4521,  5701,  6815,  7929,  9109,  10223, 11337, 12451, 13565, 14680, 15794, 16908,
    18022, 19136, 20250, 21299, 22413, 23461, 24510, 25559, 26607, 27656, 28704, 29687, 30736, 31719, 32768, 33751,
    34668, 35651, 36634, 37552, 38469, 39387, 40304, 41222, 42074, 42991, 43843, 44630, 45481, 46333, 47120, 47906,
    48693, 49414, 50200, 50921, 51642, 52297, 53018, 53673, 54329, 54919, 55574, 56164, 56754, 57278, 57802, 58392,
    58851, 59375, 59834, 60293, 60751, 61145, 61538, 61931, 62324, 62652, 62980, 63242, 63569, 63832, 64094, 64290,
    64487, 64684, 64880, 65011, 65142, 65273, 65339, 65404, 65470, 65470, 65536};

int64_t SineFrom0To180(int32_t angle) {
  // Takes 0 to 180 only. The sine is symmetric about 90, so 150 reads the entry of 30, which is
  // 32768.
  return kSines[angle > 90 ? 180 - angle : angle];
}

float ReadPart(std::string_view part) {
  if (const std::optional<float> number = Engine::ReadFloat(part)) return *number;
  throw Engine::FormatError();
}

}  // namespace

int32_t CustomMath::ClampAngle(int32_t tAngle) {
  // The remainder keeps the sign and lies within -359..359, so one turn is enough: 270 gives -90
  // and -190 gives 170.
  const int32_t angle = tAngle % 360;
  if (angle > 180) return angle - 360;
  return angle < -180 ? angle + 360 : angle;
}

int64_t CustomMath::GetSin(int32_t tAngle) {
  const int32_t angle = ClampAngle(tAngle);
  return angle < 0 ? -SineFrom0To180(-angle) : SineFrom0To180(angle);
}

int64_t CustomMath::GetCos(int32_t tAngle) {
  const int32_t angle = std::abs(ClampAngle(tAngle));
  // The cosine ignores the sign of the angle. 120 gives -kSines[30], which is -32768.
  return angle > 90 ? -kSines[angle - 90] : kSines[90 - angle];
}

float CustomMath::GetSinLua(int32_t tAngle) {
  return FixedMath::ToFloat(GetSin(tAngle));
}

float CustomMath::GetCosLua(int32_t tAngle) {
  return FixedMath::ToFloat(GetCos(tAngle));
}

std::string CustomMath::GetSize(int64_t size) {
  const float kilobytes = static_cast<float>(size) / 1024;
  const float megabytes = kilobytes / 1024;
  // Megabytes start at one half: 524288 bytes give "0.5MB".
  return megabytes >= 0.5f ? Engine::Format("{0:0.0}MB", megabytes) : Engine::Format("{0:0.0}KB", kilobytes);
}

Engine::Vector3 CustomMath::GetVector3(std::string_view pos) {
  const std::vector<std::string_view> parts = Engine::Split(pos, "_");
  if (parts.size() != 3) return {};
  return {ReadPart(parts[0]), ReadPart(parts[1]), ReadPart(parts[2])};
}

std::string CustomMath::Vectro3ToStr(Engine::Vector3 v3) {
  // GetVector3 reads "0" back as zero, since it has only one part.
  if (v3.x == 0 && v3.y == 0 && v3.z == 0) return "0";
  return Engine::Format("{0}_{1}_{2}", v3.x, v3.y, v3.z);
}

}  // namespace MavoGame
