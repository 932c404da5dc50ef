#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/values/Type.h"

namespace Engine {

class Curve;
template <class T>
struct Conversion;

// An easing function: maps the elapsed fraction of a tween's duration to its progress. Scripts and tables name an ease
// by its number or its name; a custom curve can replace it.
class Ease {
 public:
  enum Number : int32_t {
    Default,  // OutQuad
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,  // draws back first
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce
  };

  Ease(int32_t number = Default);  // an unknown number is the default, too
  Ease(std::shared_ptr<const Curve> curve) : m_curve(std::move(curve)) {}
  // "OutQuart", "out_quart", "out-quartic"; an unknown name is the default, with one warning.
  static Ease ByName(std::string_view name);

  int32_t GetNumber() const { return m_number; }  // the ease that applies without a custom curve

  // 0 at 0 and 1 at 1, except with a custom curve.
  double At(double part) const;

 private:
  int32_t m_number = OutQuad;
  std::shared_ptr<const Curve> m_curve;
};

// Scripts give a number, a name or a curve.
template <>
struct Conversion<Ease> {
  static constexpr Type::Kind kind = Type::Kind::Value;
  static Value To(const Ease& ease);
  static Ease From(const Value& value);
};

}  // namespace Engine
