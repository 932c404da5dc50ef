#include "engine/kit/KitBounds.h"

#include <algorithm>
#include <cstdint>
#include <unordered_map>

#include "engine/kit/KitWidget.h"
#include "engine/scene/Node.h"
#include "engine/values/Rectangles.h"

namespace Engine {
namespace {

struct Box {
  bool isEmpty = true;
  Vector3 min, max;

  void Include(Vector3 point) {
    if (isEmpty) min = max = point;
    isEmpty = false;
    min = {std::min(min.x, point.x), std::min(min.y, point.y), std::min(min.z, point.z)};
    max = {std::max(max.x, point.x), std::max(max.y, point.y), std::max(max.z, point.z)};
  }
  void Include(const Rectangle& flat, const Matrix4& matrix) {
    for (const Vector2 corner : CornersOf(flat)) Include(matrix.Point(corner));
  }
  // Only for a matrix without rotation: a rotated box would be larger than its content needs.
  void Include(const Box& other, const Matrix4& matrix) {
    if (other.isEmpty) return;
    Include(matrix.Point(other.min));
    Include(matrix.Point(other.max));
  }
};

Matrix4 LocalMatrix(const Node& node) {
  return Matrix4::Transform(node.LocalPosition(), node.LocalRotation(), node.LocalScale());
}

bool TurnsNothing(const Matrix4& matrix) {
  for (size_t row = 0; row < 3; ++row) {
    for (size_t column = 0; column < 3; ++column) {
      if (row != column && matrix.m[row][column] != 0) return false;
    }
  }
  return true;
}

// The matrix from the content's space to the other one; null is the world. It goes step by step when one is an ancestor
// of the other, so that whole units stay exact.
Matrix4 MatrixBetween(const Node& content, const Node* space) {
  if (!space) return content.WorldMatrix();
  if (!content.IsBelow(*space)) return space->WorldMatrix().Inverse() * content.WorldMatrix();
  Matrix4 matrix = Matrix4::Identity();
  for (const Node* node = &content; node != space; node = node->Parent()) matrix = LocalMatrix(*node) * matrix;
  return matrix;
}

// Caches the bounds of every subtree in its own space. A change recomputes only the ancestors, from their children's
// bounds; a subtree that moves as a whole keeps its bounds.
class Surveyor {
 public:
  explicit Surveyor(KitReach reach) : m_reach(reach) {}

  Box Measure(Node& content, const Matrix4& matrix) {
    Box box;
    ForgetDestroyed();
    Add(content, matrix, box);
    return box;
  }

 private:
  struct Branch {
    Ref<Node> top;
    uint32_t changes = 0;
    Box box;
  };

  void Add(Node& node, const Matrix4& matrix, Box& box) {
    if (!node.ChangesBelow()) return;  // every widget notes its arrival
    if (TurnsNothing(matrix) && node.ChildCount() > 0) {
      box.Include(BoxOf(node), matrix);
    } else {
      AddParts(node, matrix, box);
    }
  }

  void AddParts(Node& node, const Matrix4& matrix, Box& box) {
    const bool withInactive = m_reach == KitReach::WithInactive;
    for (Component* component : node.Components()) {
      const auto* widget = dynamic_cast<KitWidget*>(component);
      if (widget && (withInactive || widget->IsEnabled())) box.Include(widget->LocalRectangle(), matrix);
    }
    for (Node* child : node.Children()) {
      if (withInactive || child->IsActive()) Add(*child, matrix * LocalMatrix(*child), box);
    }
  }

  const Box& BoxOf(Node& node) {
    Branch& branch = m_branches[node.Id()];
    if (branch.top && branch.changes == node.ChangesBelow()) return branch.box;
    branch.box = {};
    AddParts(node, Matrix4::Identity(), branch.box);
    branch.top = &node;
    branch.changes = node.ChangesBelow();
    return branch.box;
  }

  void ForgetDestroyed() {
    constexpr size_t kFew = 1000;
    if (m_branches.size() < m_limit) return;
    std::erase_if(m_branches, [](const auto& entry) { return !entry.second.top; });
    m_limit = std::max(m_branches.size() * 2, kFew);
  }

  KitReach m_reach;
  std::unordered_map<int32_t, Branch> m_branches;  // by the id of the subtree's root
  size_t m_limit = 0;
};

Box Measure(Node& content, const Matrix4& matrix, KitReach reach) {
  static Surveyor shown(KitReach::Shown), all(KitReach::WithInactive);
  return (reach == KitReach::Shown ? shown : all).Measure(content, matrix);
}

Bounds Measure(Node& content, const Node* space, KitReach reach) {
  const Matrix4 matrix = MatrixBetween(content, space);
  const Box box = Measure(content, matrix, reach);
  return box.isEmpty ? Bounds{matrix.Point({}), {}} : Bounds::FromMinMax(box.min, box.max);
}

}  // namespace

Bounds KitBounds::InWorld(Node& node, KitReach reach) {
  return Measure(node, nullptr, reach);
}
Bounds KitBounds::InOwnSpace(Node& node, KitReach reach) {
  return Measure(node, &node, reach);
}
Bounds KitBounds::InSpaceOf(Node& space, Node& content, KitReach reach) {
  return Measure(content, &space, reach);
}
bool KitBounds::HasWidgets(Node& node, KitReach reach) {
  return !Measure(node, Matrix4::Identity(), reach).isEmpty;
}

}  // namespace Engine
