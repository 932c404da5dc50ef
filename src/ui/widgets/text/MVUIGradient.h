#pragma once

#include <vector>

#include "engine/canvas/MeshBuilder.h"
#include "engine/canvas/MeshEffect.h"

// Gives each quad of a graphic, that is each glyph of a text, a gradient of its own: the quad is cut into one band for
// each pair of neighbouring colours. The colours replace the graphic's, its alpha included. With fewer than two nothing
// is drawn.
class MVUIGradient final : public Engine::MeshEffect {
 public:
  // Which way the colours run.
  enum class EGradientDir : int32_t { TopToBottom, BottomToTop, LeftToRight, RightToLeft };

  static void Describe(Engine::TypeInfo<MVUIGradient>& type);

  EGradientDir GradientDir() const { return m_GradientDir; }
  void SetGradientDir(EGradientDir direction);
  const std::vector<Engine::Colour>& ColorArray() const { return m_ColorArray; }
  void SetColorArray(std::vector<Engine::Colour> colours);

  void ChangeMesh(Engine::MeshBuilder& builder) override;

  static Engine::CanvasVertex CalcVertex(Engine::CanvasVertex vertex, const Engine::Colour& colour);
  // A new vertex at `t` of the way from a to b.
  static Engine::CanvasVertex CalcVertex(const Engine::CanvasVertex& a, const Engine::CanvasVertex& b, float t,
                                         const Engine::Colour& colour);

 private:
  void AddBands(const Engine::CanvasVertex* quad, std::vector<Engine::CanvasVertex>& bands) const;

  // Where the first colour lies and to which side the others follow.
  EGradientDir m_GradientDir = EGradientDir::TopToBottom;
  // The colours, two or more, at equal distances.
  std::vector<Engine::Colour> m_ColorArray = {{0, 0, 0, 1}, {1, 1, 1, 1}};
};

// One vertical gradient over a whole graphic, from its lowest vertex to its highest.
class UGUIGradient final : public Engine::MeshEffect {
 public:
  static void Describe(Engine::TypeInfo<UGUIGradient>& type);

  // The colours at the upper and the lower end, in place of the graphic's own.
  Engine::Colour32 topColor{255, 255, 255, 255}, bottomColor{0, 0, 0, 255};

  void ChangeMesh(Engine::MeshBuilder& builder) override;
};
