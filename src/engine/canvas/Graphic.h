#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Material;
class MeshBuilder;
class Texture;

// Base of all that a canvas shows: images, raw images, texts. A node has one at most.
//
// Notices of a change come at once, when colour, material, rectangle or content change. The mesh is made once a frame, or
// when somebody asks for it.
class Graphic : public Component {
 public:
  static void Describe(TypeInfo<Graphic>& type);

  const Colour& GetColour() const { return m_colour; }
  virtual void SetColour(const Colour& colour);
  Material* GetMaterial() const;  // the shared default one when none was chosen
  virtual void SetMaterial(Material* material);
  virtual Texture* MainTexture() const { return nullptr; }

  bool TakesHits() const { return m_takesHits; }
  void SetTakesHits(bool takesHits) { m_takesHits = takesHits; }
  Vector4 HitPadding() const { return m_hitPadding; }  // left, bottom, right, top; cut off the rectangle
  void SetHitPadding(Vector4 padding) { m_hitPadding = padding; }

  // How much the canvas shows of it, beside the colour's own alpha.
  float CanvasAlpha() const { return m_canvasAlpha; }
  void SetCanvasAlpha(float alpha) { m_canvasAlpha = alpha; }
  void FadeAlpha(float alpha, float seconds);  // on real time

  Listeners<>& GeometryChanged() { return m_geometryChanged; }
  Listeners<>& MaterialChanged() { return m_materialChanged; }
  Listeners<>& LayoutChanged() { return m_layoutChanged; }
  virtual void MarkGeometry();
  virtual void MarkMaterial();
  virtual void MarkLayout();
  void MarkAll();

 protected:
  // Fills the builder with what is shown, in the rectangle's own space.
  virtual void BuildMesh(MeshBuilder& builder);

 private:
  Colour m_colour = {1, 1, 1, 1};
  Ref<Material> m_material;
  Vector4 m_hitPadding;
  float m_canvasAlpha = 1;
  bool m_takesHits = true;
  Listeners<> m_geometryChanged, m_materialChanged, m_layoutChanged;
};

}  // namespace Engine
