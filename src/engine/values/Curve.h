#pragma once

#include <vector>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// A point of a curve and how steeply it is reached and left, in value per time.
struct CurveKey {
  float time = 0, value = 0, inTangent = 0, outTangent = 0;
  static void Describe(TypeInfo<CurveKey>& type);
};

// A value over time: cubic between its keys, the first or last value outside of them.
// Hold it by shared_ptr: who changes a key changes it for all that use the curve.
class Curve {
 public:
  Curve() = default;
  explicit Curve(std::vector<CurveKey> keys) { SetKeys(std::move(keys)); }
  static void Describe(TypeInfo<Curve>& type);

  float At(float time) const;  // 0 without keys

  const std::vector<CurveKey>& Keys() const { return m_keys; }  // in the order of time
  void SetKeys(std::vector<CurveKey> keys);
  void Add(const CurveKey& key);  // in the place of one at the same time

 private:
  std::vector<CurveKey> m_keys;
};

}  // namespace Engine
