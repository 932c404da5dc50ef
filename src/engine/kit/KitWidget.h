#pragma once

#include <array>
#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class KitPanel;
class Material;
class MeshBuilder;
class Texture;

// Which point of a widget lies on its node, row by row from the top left.
enum class KitPivot : int32_t {
  TopLeft,
  TopCentre,
  TopRight,
  CentreLeft,
  Centre,
  CentreRight,
  BottomLeft,
  BottomCentre,
  BottomRight
};
Vector2 PointOf(KitPivot pivot);  // from (0, 0) at the bottom left to (1, 1)

// What a kit panel draws: a rectangle of whole units around a pivot, with a colour and a depth among the widgets of its
// panel. One of no special kind shows nothing, but takes its room. Overrides of the hooks must call the base versions.
class KitWidget : public Component {
 public:
  static void Describe(TypeInfo<KitWidget>& type);
  // Multiplied with the picture; a text has it wherever no tag gives another.
  const Colour& GetColour() const { return m_colour; }
  void SetColour(const Colour& colour) { m_colour = colour; }
  float Alpha() const { return m_colour.a; }
  // From 0 to 1; a part of the colour.
  void SetAlpha(float alpha);
  float FinalAlpha() const;  // with that of its panels

  // Kinds of widgets may correct what they are given: read it back.
  int32_t Width() const { return m_width; }
  int32_t Height() const { return m_height; }
  void SetWidth(int32_t width) { SetSize(width, m_height); }
  void SetHeight(int32_t height) { SetSize(m_width, height); }
  // In units, around the pivot. Kinds of widgets may correct it.
  virtual void SetSize(int32_t width, int32_t height);
  Vector2 LocalSize() const { return {static_cast<float>(m_width), static_cast<float>(m_height)}; }

  // Widgets of a higher depth are drawn in front of others of their panel.
  int32_t Depth() const { return m_depth; }
  void SetDepth(int32_t depth);
  KitPivot Pivot() const { return m_pivot; }
  void SetPivot(KitPivot pivot);  // the node stays, the rectangle moves

  Rectangle LocalRectangle() const;  // around the node
  // Takes this size and moves its node so that the bottom left corner lies at (x, y) of the parent's space.
  void SetRectangle(float x, float y, float width, float height);
  // Bottom left, top left, top right, bottom right.
  std::array<Vector3, 4> WorldCorners() const;

  virtual Texture* GetTexture() const { return nullptr; }
  // The material that was set, else a copy of what its kind is drawn with, for this widget alone. May be nil.
  Material* GetMaterial();
  // To draw it, and to read.
  Material* DrawnMaterial() const;
  // Replaces the one that the kind of widget chooses; nil gives it back.
  void SetMaterial(Material* material);
  // Adds what it shows, in its node's space and without the alpha of its panels.
  virtual void BuildMesh(MeshBuilder& /*builder*/) {}

  // The nearest one above, or at its node.
  KitPanel* GetPanel() const;
  bool IsShown() const { return IsActiveAndEnabled(); }
  // Call when its bounds or material have changed: invalidates cached bounds and draw calls.
  void MarkChanged();

  // The box collider of its node follows the widget's size while this is on.
  void SetFitsCollider(bool fits);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { MarkChanged(); }

 protected:
  // What widgets of its kind are drawn with together, as long as nobody has set or asked for one.
  virtual Material* SharedMaterial() const { return nullptr; }
  // Goes back to the shared one, unless a material was set.
  void ForgetOwnMaterial();
  void AtJoining() override;
  void AtDestruction() override;

 private:
  void FollowBox();
  void MakeOwnMaterial(const Material& original);

  Colour m_colour{1, 1, 1, 1};
  int32_t m_width = 100, m_height = 100, m_depth = 0;
  KitPivot m_pivot = KitPivot::Centre;
  bool m_fitsCollider = false;
  Ref<Material> m_material, m_ownMaterial;
};

}  // namespace Engine
