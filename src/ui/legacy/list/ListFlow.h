#pragma once

#include <optional>
#include <vector>

#include "engine/values/Vectors.h"

namespace Legacy {

// The room that the records of a list view flow into.
struct FlowFrame {
  Engine::Vector2 viewSize;
  bool isHorizontal = false;  // one endless row
  bool isForward = true;      // from the view's top left corner, else from its bottom right one
  // Of the list's container. Only the forward flow reads them; backward rows are as wide as the view.
  float width = 0;
  Engine::Vector2 padding;  // left, right

  bool operator==(const FlowFrame&) const = default;
};

// Places rectangles one after another, like words in lines. It keeps a stack of free corners, so that a short record
// leaves room below itself for later ones. The backward flow is the forward one turned by half a circle.
class ListFlow {
 public:
  explicit ListFlow(const FlowFrame& frame);

  const FlowFrame& Frame() const { return m_frame; }
  int32_t PlacedCount() const { return m_placedCount; }

  // The centre of the next record. From the second row on, `blockSpacing` replaces its vertical margin; the first row
  // has none. A record that is wider than a row lies at the origin.
  Engine::Vector3 Place(Engine::Vector2 size, Engine::Vector2 margin, std::optional<float> blockSpacing = {});

 private:
  bool TakeCorner(float width, Engine::Vector2& corner);
  void OpenCorners(Engine::Vector2 corner, Engine::Vector2 outerSize);

  FlowFrame m_frame;
  float m_right;
  std::vector<Engine::Vector2> m_corners;
  std::optional<float> m_previousBottom;  // none at the beginning of a row
  bool m_hasWrapped = false;
  int32_t m_placedCount = 0;
};

}  // namespace Legacy
