#include "engine/render/Lines.h"

#include "engine/render/RenderRecord.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

Ref<Material> g_material;
int32_t g_pass = 0;
std::vector<Matrix4> g_matrices;  // each with those below it
std::vector<Lines::Line> g_drawn;

Vector3 Move(Vector3 point) {
  return g_matrices.empty() ? point : g_matrices.back().Point(point);
}

}  // namespace

void Lines::Use(Material* material, int32_t pass) {
  g_material = material;
  g_pass = pass;
}

void Lines::Push(const Matrix4& matrix) {
  g_matrices.push_back(g_matrices.empty() ? matrix : g_matrices.back() * matrix);
}
void Lines::Pop() {
  if (g_matrices.empty()) throw ArgumentError("There is no matrix to take away");
  g_matrices.pop_back();
}

void Lines::Draw(Vector3 from, Vector3 to, const Colour& colour) {
  if (RenderRecord::IsOn()) g_drawn.push_back({Move(from), Move(to), colour, g_material, g_pass});
}

const std::vector<Lines::Line>& Lines::Drawn() {
  return g_drawn;
}
void Lines::Forget() {
  g_drawn.clear();
  g_matrices.clear();
  Use(nullptr);
}

}  // namespace Engine
