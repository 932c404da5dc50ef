#pragma once

#include <cstdint>

#include "engine/canvas/Layout.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Which size an axis gets: none, so it stays as it is; the least that the content needs; or what it would like.
enum class SizeFit : int32_t { None, Minimum, Preferred };

// Gives its node the size that the components beside it ask for, keeping the pivot's position.
class SizeFitter : public LayoutComponent {
 public:
  static void Describe(TypeInfo<SizeFitter>& type);

  SizeFit HorizontalFit() const { return m_horizontal; }
  void SetHorizontalFit(SizeFit fit);
  SizeFit VerticalFit() const { return m_vertical; }
  void SetVerticalFit(SizeFit fit);

  void Arrange(Axis axis) override;

 private:
  SizeFit m_horizontal = SizeFit::None, m_vertical = SizeFit::None;
};

// Sets a node's layout sizes by hand, overriding its other components. Below 0 means unspecified.
class LayoutElement final : public Component, public LayoutSource {
 public:
  static void Describe(TypeInfo<LayoutElement>& type);

  LayoutWish Width() const { return m_width; }
  void SetWidth(LayoutWish wish);
  LayoutWish Height() const { return m_height; }
  void SetHeight(LayoutWish wish);
  void SetLayoutPriority(int32_t priority);
  bool IgnoresLayout() const { return m_ignoresLayout; }  // the group above leaves the node alone
  void SetIgnoresLayout(bool ignores);

  LayoutWish WishFor(Axis axis) override { return axis == Axis::Horizontal ? m_width : m_height; }
  int32_t LayoutPriority() const override { return m_priority; }

  void OnEnabled() override { Mark(); }
  void OnDisabled() override { Mark(); }

 private:
  void Mark() const;

  LayoutWish m_width, m_height;
  int32_t m_priority = 1;
  bool m_ignoresLayout = false;
};

}  // namespace Engine
