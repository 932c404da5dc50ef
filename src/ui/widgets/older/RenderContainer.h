#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace MaVo::Xml2Prefab {

// Who places a container in its parent.
enum class LayoutType : int32_t {
  Auto,              // the flow
  Aim,               // its alignment
  Extend,            // a frame around the parent's last child
  BodyExtend,        // a frame around the body of a page
  ScrollViewExtend,  // as large as that, but it stays where it is
};

// Row by row from the top left.
enum class Anchor : int32_t {
  TopLeft,
  TopCenter,
  TopRight,
  CenterLeft,
  CenterCenter,
  CenterRight,
  BottomLeft,
  BottomCenter,
  BottomRight
};

}  // namespace MaVo::Xml2Prefab

// A box in a generated screen of the older kit. It only holds its rules and its size; RenderUtil lays it out. The
// origin of its children's positions is its centre.
class RenderContainer final : public Engine::Component {
 public:
  using LayoutType = MaVo::Xml2Prefab::LayoutType;
  using Anchor = MaVo::Xml2Prefab::Anchor;

  static void Describe(Engine::TypeInfo<RenderContainer>& type);

  // Only for whoever reads the screen's description.
  std::string m_name;
  std::string m_id;          // the kind of block, for the spacing table; "head", "body" and "foot" make a page
  Engine::Vector2 m_margin;  // the gaps to the left and above, or to the edges at which `m_align` puts it
  // Width and height, without the margin.
  Engine::Vector2 m_size;
  bool m_auto_width = false, m_auto_height = false;  // the size follows the content
  // It is laid out anew with the next refresh.
  bool m_is_dirty = false;
  // Who places it in its parent.
  LayoutType m_layout_type = LayoutType::Auto;
  Engine::Vector4 m_border;  // of a frame: left, right, top, bottom
  // The point of the parent at which the layout type Aim puts it; and the point of its own at which the flow puts its
  // node.
  Anchor m_align = Anchor::TopLeft, m_pivot = Anchor::TopLeft;
  bool m_is_size_ingore_margin = false;  // the margins of the first children are not part of an automatic size
  bool m_is_child_ignore = false;        // somebody else lays its children out
  // Left, right, top, bottom. Only older scroll views read it: the first two are the free space beside their content,
  // the others have no effect.
  Engine::Vector4 m_padding;

  // How far the last layout has moved the node from where it would be otherwise: for the border of a frame, and from
  // the centre to the pivot.
  Engine::Vector2 m_border_shift, m_pivot_shift;
  // Moves the node so that one of these becomes `shift`. Whoever places the node clears them.
  void SetShift(Engine::Vector2 RenderContainer::*kind, Engine::Vector2 shift);

  // Lays out this container and all below it, at once.
  void ForceRefresh();

  void OnEnabled() override { m_is_dirty = true; }
  void OnDisabled() override { m_is_dirty = true; }
};
