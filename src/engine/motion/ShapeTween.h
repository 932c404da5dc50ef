#pragma once

#include <functional>

#include "engine/motion/Tweens.h"

namespace Engine {

// Maps progress to the value: 0 is the start and 1 the end. An ease may ask for progress slightly outside that range.
template <class T>
using Shape = std::function<T(double part)>;

class ValueTween : public Tween {
 public:
  enum class Changes : uint8_t { Other, Place, Scale };
  Changes changes = Changes::Other;  // what of the node that is its target: see Moves.h

 protected:
  using Tween::Tween;
};

// The general tween: when it starts it reads the start value, builds its shape function from that, and then writes what
// the function returns.
template <class T>
class ShapeTween final : public ValueTween {
 public:
  ShapeTween(float seconds, Getter<T> get, Setter<T> set, std::function<Shape<T>(T start)> makeShape, Value end)
      : ValueTween(seconds),
        m_get(std::move(get)),
        m_set(std::move(set)),
        m_makeShape(std::move(makeShape)),
        m_end(end) {}

  Value EndValue() const override { return m_end; }

 private:
  void Begin() override { m_shape = m_makeShape(m_get()); }
  void Preview() override { m_set(m_makeShape(m_get())(m_ease.At(0))); }
  void Show(double part, int64_t, Way) override { m_set(m_shape(m_ease.At(part))); }

  Getter<T> m_get;
  Setter<T> m_set;
  std::function<Shape<T>(T)> m_makeShape;
  Shape<T> m_shape;
  Value m_end;
};

template <class T>
TweenHandle StartShape(float seconds, Getter<T> get, Setter<T> set, std::function<Shape<T>(T start)> makeShape,
                       Value end = {}) {
  return Tweens::Start(
      std::make_shared<ShapeTween<T>>(seconds, std::move(get), std::move(set), std::move(makeShape), std::move(end)));
}

}  // namespace Engine
