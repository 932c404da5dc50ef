#pragma once

#include <vector>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// A key of a curve with its incoming and outgoing tangents, in value per time.
struct CurveKey {
  // When the curve has which value, and how steeply it arrives there and goes on.
  float time = 0, value = 0, inTangent = 0, outTangent = 0;
  static void Describe(TypeInfo<CurveKey>& type);
};

// A value over time: cubic between its keys, the first or last value outside of them.
// Hold it by shared_ptr: a changed key affects all users of the curve.
class Curve {
 public:
  Curve() = default;
  explicit Curve(std::vector<CurveKey> keys) { SetKeys(std::move(keys)); }
  static void Describe(TypeInfo<Curve>& type);

  float At(float time) const;  // 0 without keys

  // In the order of time, which a script that changes them has to keep.
  const std::vector<CurveKey>& Keys() const { return m_keys; }
  void SetKeys(std::vector<CurveKey> keys);
  void Add(const CurveKey& key);  // replaces a key at the same time

 private:
  std::vector<CurveKey> m_keys;
};

}  // namespace Engine
