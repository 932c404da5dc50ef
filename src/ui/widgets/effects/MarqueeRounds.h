#pragma once

#include <cstdint>

#include "engine/values/Vectors.h"

// Which way items slide.
enum class MarqueeDirection : int32_t { Horizontal, Vertical };

// The rules of a marquee, without its nodes. Both widget sets' marquees run on them.
namespace Widgets {

// Which item runs next, and when the display ends.
class MarqueeRounds {
 public:
  static constexpr int32_t kEndless = -1;

  // Begins with item 0. False when there is nothing to run: no item, or a number of rounds that is 0 or below -1.
  bool Start(int32_t itemCount, int32_t rounds);
  bool Advance();  // to the next item; false when the last round is over
  int32_t Current() const { return m_current; }

 private:
  int32_t m_itemCount = 0, m_roundsLeft = 0, m_current = 0;
};

// The way of one item across the marquee, from its resting place: right to left, or top to bottom.
struct MarqueeRun {
  static constexpr float kUsualDuration = 10;

  Engine::Vector2 start, end;
  float duration = 0;

  // A text that is wider than its item takes the usual duration for each item width, whatever `duration` is.
  static MarqueeRun Plan(MarqueeDirection direction, Engine::Vector2 marqueeSize, Engine::Vector2 itemSize,
                         float textWidth, float duration);
};

}  // namespace Widgets
