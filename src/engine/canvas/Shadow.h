#pragma once

#include <cstddef>
#include <vector>

#include "engine/canvas/MeshEffect.h"

namespace Engine {

// Draws the graphic on its node once more behind it, offset and in one colour.
class Shadow : public MeshEffect {
 public:
  static void Describe(TypeInfo<Shadow>& type);

  // The colour of the shadow or outline.
  const Colour& EffectColour() const { return m_colour; }
  void SetEffectColour(const Colour& colour);
  // How far the shadow lies from the graphic, in UI units.
  Vector2 Distance() const { return m_distance; }
  void SetDistance(Vector2 distance);
  bool UsesGraphicAlpha() const { return m_usesGraphicAlpha; }  // fades with the graphic
  void SetUsesGraphicAlpha(bool uses);

  void ChangeMesh(MeshBuilder& builder) override;

 protected:
  // Changes the graphic's triangles, given as three vertices each.
  virtual void ChangeVertices(std::vector<CanvasVertex>& vertices);
  // Appends a copy of the vertices from `start` to `end`, then offsets and colours the originals, so that the shadow is
  // drawn behind.
  void ApplyShadow(std::vector<CanvasVertex>& vertices, size_t start, size_t end, Vector2 by) const;

 private:
  Colour m_colour{0, 0, 0, 0.5f};
  Vector2 m_distance{1, -1};
  bool m_usesGraphicAlpha = true;
};

// A shadow in each of the four diagonal directions.
class Outline : public Shadow {
 public:
  static void Describe(TypeInfo<Outline>& type);

 protected:
  void ChangeVertices(std::vector<CanvasVertex>& vertices) override;
};

}  // namespace Engine
