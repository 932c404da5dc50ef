#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/Material.h"

namespace Engine {

// Lines that are drawn by hand into the camera that is rendering:
//
//   Lines::Use(material);
//   Lines::Push(Matrix4::Transform(centre, rotation, Vector3::One));
//   Lines::Draw(from, to, colour);
//   Lines::Pop();
class Lines {
 public:
  struct Line {
    Vector3 from, to;  // in the world
    Colour colour;
    Ref<Material> material;
    int32_t pass = 0;
  };

  static void Describe(TypeInfo<Lines>& type);
  // Sets the material for the lines that follow.
  static void Use(Material* material, int32_t pass = 0);
  // Points are transformed by it, and then by those that were pushed before.
  static void Push(const Matrix4& matrix);
  static void Pop();
  static void Draw(Vector3 from, Vector3 to, const Colour& colour);

  // Since the record began (RenderRecord.h); nothing is kept without one.
  static const std::vector<Line>& Drawn();
  static void Forget();
};

}  // namespace Engine
