#include "ui/legacy/list/ListFlow.h"

#include "engine/values/Numbers.h"
#include "ui/widgets/older/RenderUtil.h"

namespace Legacy {

using Engine::Vector2;
using Engine::Vector3;

ListFlow::ListFlow(const FlowFrame& frame) : m_frame(frame) {
  const Vector2 half = frame.viewSize / 2;
  m_right = frame.isForward ? frame.width - half.x + frame.padding.x + frame.padding.y : half.x;
  m_corners.push_back({(frame.isForward ? frame.padding.x : 0) - half.x, half.y});
}

Vector3 ListFlow::Place(Vector2 size, Vector2 margin, std::optional<float> blockSpacing) {
  if (m_placedCount++ == 0 && m_frame.isHorizontal) margin.x = 0;
  Vector2 corner;
  Vector3 position;
  if (TakeCorner(size.x + margin.x, corner)) {
    margin.y = m_hasWrapped ? blockSpacing.value_or(margin.y) : 0;
    position =
        MaVo::Xml2Prefab::RenderUtil::GetContainerPosition(corner.x, corner.y, size.x, size.y, margin.x, margin.y);
  }
  OpenCorners(corner, size + margin);
  return m_frame.isForward ? position : Vector3() - position;
}

// False when no corner has room; `corner` is then the last one tried.
bool ListFlow::TakeCorner(float width, Vector2& corner) {
  while (!m_corners.empty()) {
    corner = m_corners.back();
    m_corners.pop_back();
    if (m_frame.isHorizontal || Engine::RoundHalfEven(m_right - corner.x) >= Engine::RoundHalfEven(width)) return true;
    m_hasWrapped = true;
    m_previousBottom.reset();
  }
  return false;
}

void ListFlow::OpenCorners(Vector2 corner, Vector2 outerSize) {
  constexpr float kTolerance = 0.001f;
  const float bottom = corner.y - outerSize.y;
  float left = corner.x;
  while (!m_corners.empty() && m_corners.back().y - bottom > kTolerance) {
    left = m_corners.back().x;
    m_corners.pop_back();
  }
  // The one rule that is not mirrored: forward, a record that is shorter than the one before opens a corner, and so
  // does one that has covered the row's left corner; backward, a taller one does.
  const bool opensCorner =
      !m_previousBottom || (m_frame.isForward ? bottom - *m_previousBottom > kTolerance || m_corners.empty()
                                              : *m_previousBottom - bottom > kTolerance);
  if (opensCorner) m_corners.push_back({left, bottom});
  m_corners.push_back({corner.x + outerSize.x, corner.y});
  m_previousBottom = bottom;
}

}  // namespace Legacy
