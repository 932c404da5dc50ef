#pragma once

#include <cstdint>

#include "engine/canvas/MeshEffect.h"

// Mirrors the graphic beside it in place.
class MVUIImageFlip final : public Engine::MeshEffect {
 public:
  // Along which axes an image is mirrored.
  enum class EFlipType : int32_t { Horizontal, Vertical, HorizontalAndVertical };

  static void Describe(Engine::TypeInfo<MVUIImageFlip>& type);

  // Along which axes the picture is mirrored.
  EFlipType FlipType() const { return m_FlipType; }
  void SetFlipType(EFlipType type);

  void ChangeMesh(Engine::MeshBuilder& builder) override;

 private:
  EFlipType m_FlipType = EFlipType::Horizontal;
};

// Shows the picture of a plain image in the left or upper half of its rectangle, or in that quarter, and mirrored
// copies in the rest.
class MVUIImageMirror final : public Engine::MeshEffect {
 public:
  static void Describe(Engine::TypeInfo<MVUIImageMirror>& type);

  // The right half shows a mirrored copy of the left one.
  bool IsHorizontal() const { return m_horizontal; }
  void SetHorizontal(bool horizontal);
  // The lower half shows a mirrored copy of the upper one.
  bool IsVertical() const { return m_vertical; }
  void SetVertical(bool vertical);

  void ChangeMesh(Engine::MeshBuilder& builder) override;

 private:
  bool m_horizontal = false, m_vertical = false;
};
