/*
 * Moves hand-drawn lines into the world and passes each to the render device at once. Material,
 * pass and matrices stay as they were set until they are changed or Forget resets them, and all
 * calls share them through Pen. A copy of a line is kept only while a record runs.
 */
#include "engine/render/Lines.h"

#include "engine/render/RenderDevice.h"
#include "engine/render/RenderRecord.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

struct LineState {
  Ref<Material> material;
  int32_t pass = 0;
  std::vector<Matrix4> matrices;  // a stack; each is multiplied with those below it
  std::vector<Lines::Line> drawn;
};
LineState& Pen() {
  return FreshState<LineState>();
}

Vector3 Move(Vector3 point) {
  return Pen().matrices.empty() ? point : Pen().matrices.back().Point(point);
}

}  // namespace

void Lines::Use(Material* material, int32_t pass) {
  Pen().material = material;
  Pen().pass = pass;
}

void Lines::Push(const Matrix4& matrix) {
  // The product is stored, so Move needs just the top one, and Pop brings back the one before.
  Pen().matrices.push_back(Pen().matrices.empty() ? matrix : Pen().matrices.back() * matrix);
}
void Lines::Pop() {
  if (Pen().matrices.empty()) throw ArgumentError("There is no matrix to pop");
  Pen().matrices.pop_back();
}

void Lines::Draw(Vector3 from, Vector3 to, const Colour& colour) {
  const Line line{Move(from), Move(to), colour, Pen().material, Pen().pass};
  RenderDevice::Current().DrawLine(line);
  if (RenderRecord::IsOn()) Pen().drawn.push_back(line);
}

const std::vector<Lines::Line>& Lines::Drawn() {
  return Pen().drawn;
}
void Lines::Forget() {
  Pen().drawn.clear();
  Pen().matrices.clear();
  Use(nullptr);
}

}  // namespace Engine
