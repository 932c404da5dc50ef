#pragma once

#include <cstdint>

#include "engine/canvas/MeshBuilder.h"
#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Canvas;
class Material;
class NodeRectangle;
class RectangleMask;
class Texture;

// Base of all that a canvas shows: images, raw images, texts. A node has one at most.
//
// Change notifications come at once, when colour, material, rectangle or content change; listeners may change the
// graphic again and have to guard against re-entry. The mesh is made once a frame, or when somebody asks for it.
//
// Derived classes that override a hook call the one of this class, too.
class Graphic : public Component {
 public:
  static void Describe(TypeInfo<Graphic>& type);
  Graphic();

  NodeRectangle& Rect() const;
  Canvas* GetCanvas() const;  // the nearest enabled one, or nil

  // Multiplied with the picture; a text has it wherever no tag gives another. Its alpha makes it transparent.
  const Colour& GetColour() const { return m_colour; }
  virtual void SetColour(const Colour& colour);
  Material* GetMaterial() const;  // the shared default one when none was chosen
  virtual void SetMaterial(Material* material);
  virtual Texture* MainTexture() const { return nullptr; }  // null is plain white

  bool TakesHits() const { return m_takesHits; }
  void SetTakesHits(bool takesHits) { m_takesHits = takesHits; }
  Vector4 HitPadding() const { return m_hitPadding; }  // left, bottom, right, top; shrinks the hit rectangle
  void SetHitPadding(Vector4 padding) { m_hitPadding = padding; }

  // An alpha that the canvas applies on top of the colour's own.
  float CanvasAlpha() const { return m_canvasAlpha; }
  void SetCanvasAlpha(float alpha) { m_canvasAlpha = alpha; }
  void FadeAlpha(float alpha, float seconds);  // linear, in unscaled time

  // Raised at once when the shape or the colours have changed.
  Listeners<>& GeometryChanged() { return m_geometryChanged; }
  // Raised at once when the material or the texture of a raw image has changed.
  Listeners<>& MaterialChanged() { return m_materialChanged; }
  // A hidden graphic sends no notifications. When it is shown again it sends all of them.
  virtual void MarkGeometry();
  virtual void MarkMaterial();
  virtual void MarkLayout();
  // Draws and lays out everything anew, after a change that the graphic couldn't notice.
  virtual void MarkAll();

  // The mesh as last built, in the rectangle's own space, with the node's mesh effects applied.
  const MeshBuilder& GetMesh() const { return m_mesh; }
  virtual void UpdateMesh();

  // Called with the clip rectangle of the masks above when it has changed, in the space of the outermost canvas. A
  // graphic may forward it. Nothing is visible through an invalid rectangle.
  virtual void Cull(const Rectangle& clip, bool isValid);
  // An invalid one clips nothing.
  virtual void SetClip(const Rectangle& clip, bool isValid);
  virtual void SetClipSoftness(Vector2 softness) { m_clipSoftness = softness; }
  // Its rectangle and all that it draws beyond it lie outside the clip rectangle, at its current position.
  bool IsCulled() const;
  bool IsClipped() const { return m_isClipped; }
  const Rectangle& Clip() const { return m_clip; }
  Vector2 ClipSoftness() const { return m_clipSoftness; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnRectangleChanged() override;

 protected:
  void AtJoining() override;
  void AtDestruction() override;
  // Fills the builder with what is shown, in the rectangle's own space. By default the whole rectangle in one colour.
  virtual void BuildMesh(MeshBuilder& builder);

 private:
  friend class Canvas;
  friend class CanvasStage;
  // True when it has to follow the mask, or forget an earlier one.
  bool SetMask(RectangleMask* mask);
  // Asks the mask for what has changed since the last time.
  void FollowMask();

  Colour m_colour = {1, 1, 1, 1};
  Ref<Material> m_material;
  Vector4 m_hitPadding;
  float m_canvasAlpha = 1;
  bool m_takesHits = true;
  bool m_waitsForMesh = false;
  bool m_isClipped = false;
  MeshBuilder m_mesh;
  Rectangle m_bounds;  // around the mesh and the rectangle
  Listeners<> m_geometryChanged, m_materialChanged, m_layoutChanged;

  Rectangle m_view;  // the visible area; empty when there is none
  Rectangle m_clip;
  Vector2 m_clipSoftness;
  RectangleMask* m_mask = nullptr;  // the mask that clips it, as found by its canvas
  uint32_t m_maskChange = 0;        // the mask's change number when it was last read
};

}  // namespace Engine
