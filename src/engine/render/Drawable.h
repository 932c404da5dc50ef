#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Camera;

// Where something lies in a camera's picture; the greater place is in front. Opaque things are drawn first, and the
// depth buffer decides between them. All others are one sequence by sorting layer and order, so that an effect can lie
// between two windows. Of equal ones the renderers are at the back and the canvases in front.
struct DrawPlace {
  enum class Kind : uint8_t { Renderer, KitPanel, Canvas };

  bool isTransparent = true;
  int32_t layer = 0, order = 0;
  Kind kind = Kind::Renderer;
  int32_t rank = 0;    // a renderer's queue, a panel's depth
  float nearness = 0;  // of a renderer, in the order of drawing
  uint32_t tree = 0;   // TreeOrder of its node
  // Of a widget within its panel.
  int32_t partDepth = 0;
  uint32_t partTree = 0;
  std::partial_ordering operator<=>(const DrawPlace&) const = default;
};

// What a camera can see at this moment.
class CameraView {
 public:
  explicit CameraView(const Camera& camera);

  const Camera& camera;
  Matrix4 worldToCamera;
  // Whether a part of the box may be in the picture. False when it isn't finite.
  bool Meets(const Bounds& box) const;

 private:
  std::array<Vector4, 6> m_planes;  // a point inside has a positive product with each
};

// Base of what cameras show: renderers, kit panels and canvases. Each lists itself while it is enabled. Overrides of
// the hooks call those of this class.
class Drawable : public Component {
 public:
  // The enabled and active ones, in the order of the tree.
  static const std::vector<Drawable*>& All();

  size_t PlaceInList() const { return m_listed; }

  // Nothing when the camera doesn't show it.
  virtual std::optional<DrawPlace> FindPlace(const CameraView& view) const = 0;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  size_t m_listed = 0;
};

}  // namespace Engine
