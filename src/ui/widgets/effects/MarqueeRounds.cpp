/*
 * Counts the items and rounds of a marquee and computes the path of a single item. Start sets the
 * counters and Advance moves them on, without reference to the geometry from Plan.
 */
#include "ui/widgets/effects/MarqueeRounds.h"

#include <algorithm>

namespace Widgets {

bool MarqueeRounds::Start(int32_t itemCount, int32_t rounds) {
  m_itemCount = itemCount;
  m_roundsLeft = rounds;
  m_current = 0;
  return itemCount > 0 && (rounds == kEndless || rounds > 0);
}

bool MarqueeRounds::Advance() {
  if (++m_current < m_itemCount) return true;
  m_current = 0;
  // An endless count of -1 is never lowered, so it never reaches 0. With 2 items and 1 round, the
  // second Advance returns false.
  if (m_roundsLeft > 0) --m_roundsLeft;
  return m_roundsLeft != 0;
}

MarqueeRun MarqueeRun::Plan(MarqueeDirection direction, Engine::Vector2 marqueeSize, Engine::Vector2 itemSize,
                            float textWidth, float duration) {
  if (itemSize.x > 0 && textWidth > itemSize.x) duration = textWidth / itemSize.x * kUsualDuration;
  // The start lies just outside the edge: marquee 400, item 100 and text 300 give 200 + 150 = 350.
  const Engine::Vector2 start = direction == MarqueeDirection::Horizontal
                                    ? Engine::Vector2{marqueeSize.x / 2 + std::max(itemSize.x, textWidth) / 2, 0}
                                    : Engine::Vector2{0, marqueeSize.y / 2 + itemSize.y / 2};
  return {start, -start, duration};
}

}  // namespace Widgets
