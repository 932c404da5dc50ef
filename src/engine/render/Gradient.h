#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Whether the colours flow into each other or change at once.
enum class GradientMode : int32_t { Blend, Stepped };

// A colour at a place of the gradient, from 0 to 1.
struct ColourKey {
  Colour colour;  // without its alpha
  float time = 0;
  static void Describe(TypeInfo<ColourKey>& type);
};
// An opacity at a place of the gradient, from 0 to 1.
struct AlphaKey {
  float alpha = 1, time = 0;
  static void Describe(TypeInfo<AlphaKey>& type);
};

// A colour over time, from 0 to 1. Colour and alpha have keys of their own, in the order of time. A stepped one shows
// the value of the next key throughout. White without keys.
class Gradient {
 public:
  Gradient() = default;
  Gradient(const Colour& from, const Colour& to);
  static void Describe(TypeInfo<Gradient>& type);

  // The colour at a time from 0 to 1.
  Colour At(float time) const;
  // The colours with their times. A script that changes the list has to keep the order of time; SetKeys sorts.
  const std::vector<ColourKey>& ColourKeys() const { return m_colours; }
  // How opaque it is at which times. A script that changes the list has to keep the order of time; SetKeys sorts.
  const std::vector<AlphaKey>& AlphaKeys() const { return m_alphas; }
  // Replaces all colours and alphas.
  void SetKeys(std::vector<ColourKey> colours, std::vector<AlphaKey> alphas);
  void MoveAlphaKey(size_t index, float time);  // no further than to its neighbours; allocates nothing

  // Whether one colour blends into the next or changes at once.
  GradientMode mode = GradientMode::Blend;

 private:
  std::vector<ColourKey> m_colours;
  std::vector<AlphaKey> m_alphas;
};

}  // namespace Engine
