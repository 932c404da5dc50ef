#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/values/Curve.h"

// Holds one curve in a template, for scripts and animations to read.
class AnimCurve final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<AnimCurve>& type);

  // The curve, for whoever reads it from the template.
  std::shared_ptr<Engine::Curve> curve;
};
