#pragma once

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Curve;
}

// The two colours between which something twinkles.
struct TwinColor {
  Engine::Colour start_color, end_color;
  float speed = 0;  // the seconds of one cycle; with 0 it stands at the cycle's start

  // The curve maps the phase of the cycle to the blend factor; a missing one gives 0.
  Engine::Colour At(const Engine::Curve* curve, float beginTime, float now) const;

  static void Describe(Engine::TypeInfo<TwinColor>& type);
};

namespace WorldMap {

// Types 1 to 3 have their own entries, all others share entry 0. A missing entry logs an error.
std::optional<TwinColor> ColoursOfTwinkle(const std::vector<TwinColor>& list, int32_t type);

// The running twinkles by key, and the stopped ones that still have to be painted over.
template <class Twinkle>
class Twinkles {
 public:
  void Start(int32_t key, Twinkle twinkle) { m_running.Set(key, std::move(twinkle)); }

  void Stop(int32_t key) {
    Twinkle* twinkle = m_running.Find(key);
    if (!twinkle) return;
    if (!m_stopped.Contains(key)) m_stopped.Add(key, std::move(*twinkle));
    m_running.Remove(key);
  }

  void Forget() {
    m_running.Clear();
    m_stopped.Clear();
  }

  bool IsAnyRunning() const { return !m_running.IsEmpty(); }

  // Calls paint(twinkle, colour), first for the stopped ones. A running one is dropped when that returns false.
  template <class Paint>
  void PaintAll(const Engine::Curve* curve, float now, Engine::Colour restColour, const Paint& paint) {
    for (const auto& stopped : m_stopped) paint(stopped.value, restColour);
    m_stopped.Clear();
    for (const auto& [key, twinkle] : m_running) {
      if (!paint(twinkle, twinkle.colors.At(curve, twinkle.begin_time, now))) m_running.Remove(int32_t{key});
    }
  }

 private:
  Engine::Dictionary<int32_t, Twinkle> m_running, m_stopped;
};

}  // namespace WorldMap
