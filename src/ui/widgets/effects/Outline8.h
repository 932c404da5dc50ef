#pragma once

#include "engine/canvas/Shadow.h"
#include "engine/values/TypeInfoFwd.h"

// An outline made of a shadow in each of eight directions. Unlike one of four it leaves no gaps around thin strokes.
class Outline8 final : public Engine::Shadow {
 public:
  static void Describe(Engine::TypeInfo<Outline8>& type);

 protected:
  void ChangeVertices(std::vector<Engine::CanvasVertex>& vertices) override;
};
