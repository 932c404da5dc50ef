#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Beside the outermost canvas: gives it the size that its windows were made for, on every screen. A screen of another
// shape keeps the width at match 0 and the height at match 1; values between blend the two. A screen whose width is
// less than `narrowAspect` times its height keeps the width whatever the match says, so that nothing is cut off at the
// sides.
class CanvasScaler final : public Component {
 public:
  static void Describe(TypeInfo<CanvasScaler>& type);

  // The size in UI units for which the windows were made.
  Vector2 ReferenceSize() const { return m_referenceSize; }
  void SetReferenceSize(Vector2 size);
  // Which side of another screen keeps that size: 0 is the width, 1 the height.
  float Match() const { return m_match; }
  void SetMatch(float match);
  float NarrowAspect() const { return m_narrowAspect; }
  void SetNarrowAspect(float aspect);

  double FactorFor(Vector2 pixels) const;

  void OnEnabled() override { Apply(); }

 private:
  void Apply();

  Vector2 m_referenceSize{1280, 720};
  float m_match = 0;
  float m_narrowAspect = 0;
};

}  // namespace Engine
