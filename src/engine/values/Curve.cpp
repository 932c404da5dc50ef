/*
 * Evaluates a curve from keys sorted by time, an order that both SetKeys and Add establish and
 * that the binary searches in At and Add need.
 */
#include "engine/values/Curve.h"

#include <algorithm>
#include <cmath>

namespace Engine {

float Curve::At(float time) const {
  if (m_keys.empty()) return 0;
  const auto next = std::ranges::upper_bound(m_keys, time, {}, &CurveKey::time);
  if (next == m_keys.begin()) return next->value;
  // `next` is the first key later than `time`, so `length` below is above 0 even if keys share a
  // time.
  const CurveKey& from = next[-1];
  if (next == m_keys.end()) return from.value;

  const float length = next->time - from.time;
  const float in = next->inTangent * length, out = from.outTangent * length;
  // An infinite slope is a step: the value holds until the next key.
  if (!std::isfinite(in) || !std::isfinite(out)) return from.value;
  const float t = (time - from.time) / length, rise = next->value - from.value;
  // Cubic Hermite form: for keys 0 and 4 with flat tangents, t = 0.25 gives (-2 + 12) * 0.0625 =
  // 0.625.
  return ((out + in - 2 * rise) * t + (3 * rise - 2 * out - in)) * t * t + out * t + from.value;
}

void Curve::SetKeys(std::vector<CurveKey> keys) {
  m_keys = std::move(keys);
  std::ranges::stable_sort(m_keys, {}, &CurveKey::time);
}

void Curve::Add(const CurveKey& key) {
  const auto place = std::ranges::lower_bound(m_keys, key.time, {}, &CurveKey::time);
  if (place != m_keys.end() && place->time == key.time) {
    *place = key;
  } else {
    m_keys.insert(place, key);
  }
}

}  // namespace Engine
