#include "engine/kit/KitBounds.h"

#include <algorithm>
#include <array>
#include <cstdint>

#include "engine/kit/KitWidget.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

Matrix4 LocalMatrix(const Node& node) {
  return Matrix4::Transform(node.LocalPosition(), node.LocalRotation(), node.LocalScale());
}

// From the content's space to the other one. Step by step where one holds the other, so that whole units stay whole.
Matrix4 MatrixBetween(const Node& content, const Node* space) {
  if (!space) return content.WorldMatrix();
  if (!content.IsBelow(*space)) return space->WorldMatrix().Inverse() * content.WorldMatrix();
  Matrix4 matrix = Matrix4::Identity();
  for (const Node* node = &content; node != space; node = node->Parent()) matrix = LocalMatrix(*node) * matrix;
  return matrix;
}

// Measures a branch.
class Walk {
 public:
  explicit Walk(KitReach reach) : m_reach(reach) {}
  bool HasFound() const { return m_hasFound; }
  const Bounds& Box() const { return m_box; }

  void Visit(Node& node, const Matrix4& matrix) {
    const bool withInactive = m_reach == KitReach::WithInactive;
    // Where no widget was ever shown there is none to be seen.
    if (!withInactive && !node.ChangesBelow()) return;
    for (Component* component : node.Components()) {
      const auto* widget = dynamic_cast<KitWidget*>(component);
      if (!widget || (!withInactive && !widget->IsShown())) continue;
      Include(*widget, matrix);
      // From now on its moves count, though it was never shown.
      if (!node.ChangesBelow()) node.NoteChange();
    }
    for (Node* child : node.Children()) {
      if (withInactive || child->IsActive()) Visit(*child, matrix * LocalMatrix(*child));
    }
  }

 private:
  void Include(const KitWidget& widget, const Matrix4& matrix) {
    const Rectangle box = widget.LocalRectangle();
    const Vector2 min = box.Min(), max = box.Max();
    for (const Vector2 corner : {min, Vector2{min.x, max.y}, max, Vector2{max.x, min.y}}) {
      const Vector3 point = matrix.Point(corner);
      if (!m_hasFound) m_min = m_max = point;
      m_hasFound = true;
      m_min = {std::min(m_min.x, point.x), std::min(m_min.y, point.y), std::min(m_min.z, point.z)};
      m_max = {std::max(m_max.x, point.x), std::max(m_max.y, point.y), std::max(m_max.z, point.z)};
    }
    m_box = Bounds::FromMinMax(m_min, m_max);
  }

  KitReach m_reach;
  bool m_hasFound = false;
  Vector3 m_min, m_max;
  Bounds m_box;
};

// What was measured last. The number of changes below the content tells whether it still holds; the way from one space to
// the other is short and is followed anew each time, so a branch that moves as a whole stays known in its own space.
struct Measured {
  Ref<Node> content, space;
  KitReach reach = KitReach::Shown;
  uint32_t changes = 0, made = 0;
  Matrix4 matrix;
  bool hasWidgets = false;
  Bounds box;
  uint64_t lastUse = 0;
};

// Scroll views ask again and again for the same few branches.
constexpr size_t kKept = 32;
std::array<Measured, kKept> g_measured;
uint64_t g_uses = 0;

Measured& PlaceFor(Node& content, Node* space, KitReach reach) {
  const auto isSame = [&](const Measured& known) {
    return known.reach == reach && known.content.IsSame(&content) && known.space.IsSame(space);
  };
  const auto known = std::ranges::find_if(g_measured, isSame);
  if (known != g_measured.end()) return *known;
  Measured& oldest = *std::ranges::min_element(g_measured, {}, &Measured::lastUse);
  oldest = {};
  oldest.content = &content;
  oldest.space = space;
  oldest.reach = reach;
  return oldest;
}

const Measured& Measure(Node& content, Node* space, KitReach reach) {
  Measured& known = PlaceFor(content, space, reach);
  const bool isNew = known.lastUse == 0;
  known.lastUse = ++g_uses;
  const Matrix4 matrix = MatrixBetween(content, space);
  const uint32_t made = reach == KitReach::WithInactive ? KitWidget::MadeCount() : 0;
  if (!isNew && known.changes == content.ChangesBelow() && known.made == made && known.matrix.m == matrix.m) {
    return known;
  }
  Walk walk(reach);
  if (reach == KitReach::WithInactive || content.IsActiveInHierarchy()) walk.Visit(content, matrix);
  known.matrix = matrix;
  known.made = made;
  known.changes = content.ChangesBelow();
  known.hasWidgets = walk.HasFound();
  known.box = walk.HasFound() ? walk.Box() : Bounds{matrix.Point({}), {}};
  return known;
}

}  // namespace

Bounds KitBounds::InWorld(Node& node, KitReach reach) {
  return Measure(node, nullptr, reach).box;
}
Bounds KitBounds::InOwnSpace(Node& node, KitReach reach) {
  return Measure(node, &node, reach).box;
}
Bounds KitBounds::InSpaceOf(Node& space, Node& content, KitReach reach) {
  return Measure(content, &space, reach).box;
}
bool KitBounds::HasWidgets(Node& node, KitReach reach) {
  return Measure(node, &node, reach).hasWidgets;
}

}  // namespace Engine
