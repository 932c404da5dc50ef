#pragma once

#include <algorithm>

#include "engine/values/Vectors.h"
#include "ui/widgets/layout/RectOffset.h"

namespace Widgets {

// Puts boxes into rows from the top left corner of a container, like words into lines. It knows sizes and no nodes.
// y grows downward.
class Flow {
 public:
  // An infinite width never wraps.
  Flow(const RectOffset& padding, Engine::Vector2 spacing, float width)
      : m_padding(padding), m_spacing(spacing), m_width(width), m_cursor(padding.left), m_rowTop(padding.top) {}

  // The top left corner of the next box. The first box never wraps, however wide it is.
  Engine::Vector2 Place(Engine::Vector2 size, Engine::Vector2 margin) {
    if (!m_isEmpty && m_cursor + margin.x + size.x + m_padding.right > m_width) {
      m_cursor = m_padding.left;
      m_rowTop += m_rowHeight + m_spacing.y;
      m_rowHeight = size.y + margin.y;
    } else {
      m_rowHeight = std::max(m_rowHeight, size.y + margin.y);
    }
    m_isEmpty = false;
    const Engine::Vector2 corner{m_cursor + margin.x, m_rowTop + margin.y};
    m_cursor = corner.x + size.x + m_spacing.x;
    m_end = {std::max(m_end.x, corner.x + size.x), std::max(m_end.y, corner.y + size.y)};
    return corner;
  }

  // The room that the boxes take from the container's corner, with the right and the bottom padding.
  Engine::Vector2 UsedSize() const { return {m_end.x + m_padding.right, m_end.y + m_padding.bottom}; }

 private:
  RectOffset m_padding;
  Engine::Vector2 m_spacing;
  float m_width;
  float m_cursor, m_rowTop, m_rowHeight = 0;
  Engine::Vector2 m_end;
  bool m_isEmpty = true;
};

}  // namespace Widgets
