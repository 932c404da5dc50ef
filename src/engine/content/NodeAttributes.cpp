/*
 * Two tables describe the attributes of nodes and of their rectangles: a name, a fallback text, a
 * function that writes the value and one that reads it. Simple entries are built from a getter and
 * a setter; layer, position and rotation need functions of their own. Reading a position depends
 * on whether the node has a rectangle already, so the rectangle must exist before the position is
 * read.
 */
#include <array>
#include <cmath>

#include "engine/content/FieldText.h"
#include "engine/content/TemplateFormat.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/Conversion.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

template <class T>
std::string Written(const T& value) {
  return WriteText(TypeOf<T>(), &value);
}
template <class T>
T Read(std::string_view text) {
  T value{};
  ReadText(TypeOf<T>(), &value, text);
  return value;
}

// The value's type is taken from what the getter returns, without const and reference, so a getter
// that returns a reference works too. Getter and setter are template arguments, which leaves the
// lambdas nothing to capture.
template <auto Get, auto Set>
constexpr NodeAttribute Attribute(std::string_view name, std::string_view fallback) {
  using T = std::remove_cvref_t<decltype((std::declval<const Node&>().*Get)())>;
  return {name, fallback, [](const Node& node) { return Written<T>((node.*Get)()); },
          [](Node& node, std::string_view text) { (node.*Set)(Read<T>(text)); }};
}

// Writing needs a node that has a rectangle, as the pointer is used untested. Reading asks for one
// with MakeRect.
template <Vector2 (NodeRectangle::*Get)() const, void (NodeRectangle::*Set)(Vector2)>
constexpr NodeAttribute RectangleAttribute(std::string_view name, std::string_view fallback) {
  return {name, fallback, [](const Node& node) { return Written((node.Rect()->*Get)()); },
          [](Node& node, std::string_view text) { (node.MakeRect().*Set)(Read<Vector2>(text)); }};
}

// A rectangle's x and y follow from its own attributes, so only z is written.
std::string WritePosition(const Node& node) {
  const Vector3 position = node.LocalPosition();
  return Written(node.Rect() ? Vector3(0, 0, position.z) : position);
}
void ReadPosition(Node& node, std::string_view text) {
  const auto position = Read<Vector3>(text);
  if (!node.Rect()) return node.SetLocalPosition(position);
  // For such a node "0 0 5" sets z to 5, while "3 0 5" is refused rather than having its x dropped
  // silently.
  if (position.x != 0 || position.y != 0)
    throw FormatError("x and y must be 0 for a node with a rectangle; set them with \"place\"");
  // x and y are kept as they are now; passing on the zeros from the text would move the rectangle.
  const Vector3 place = node.LocalPosition();
  node.SetLocalPosition({place.x, place.y, position.z});
}

// Euler angles read from a quaternion have rounding errors; round ones that give the same rotation are written instead.
std::string WriteRotation(const Node& node) {
  const Vector3 degrees = node.LocalEuler();
  // Rounds to thousandths, so 89.99999 becomes 90. Adding zero turns a negative zero into a plain
  // one, which keeps "-0" out of the text.
  const auto whole = [](float angle) { return std::round(angle * 1000) / 1000 + 0.0f; };
  Vector3 round = {whole(degrees.x), whole(degrees.y), whole(degrees.z)};
  for (float* angle : {&round.x, &round.y, &round.z}) {
    // 359.9999 rounds up to 360, which is the same angle as 0.
    if (*angle == 360) *angle = 0;
  }
  // Rounding must not change the rotation; where it would, the exact angles are written.
  return Written(Quaternion::FromEuler(round) == node.LocalRotation() ? round : degrees);
}

void ReadLayer(Node& node, std::string_view text) {
  const int layer = Read<int>(text);
  // Both 0 and kLastLayer are valid. The test comes before SetLayer, so a refused number leaves
  // the node's layer as it was.
  if (layer < 0 || layer > Node::kLastLayer) throw FormatError("there is no layer " + std::string(text));
  node.SetLayer(layer);
}

constexpr std::array kNodeAttributes = {
    Attribute<&Node::Tag, &Node::SetTag>("tag", ""),
    NodeAttribute{"layer", "0", [](const Node& node) { return std::to_string(node.Layer()); }, ReadLayer},
    Attribute<&Node::IsActive, &Node::SetActive>("active", "true"),
    NodeAttribute{"position", "0 0 0", WritePosition, ReadPosition},
    NodeAttribute{"rotation", "0 0 0", WriteRotation,
                  [](Node& node, std::string_view text) { node.SetLocalEuler(Read<Vector3>(text)); }},
    Attribute<&Node::LocalScale, &Node::SetLocalScale>("scale", "1 1 1"),
};

// "place" is the anchored position, the attribute that ReadPosition names in its error, and "size"
// is the size delta.
constexpr std::array kRectangleAttributes = {
    RectangleAttribute<&NodeRectangle::AnchorMin, &NodeRectangle::SetAnchorMin>("anchorMin", "0.5 0.5"),
    RectangleAttribute<&NodeRectangle::AnchorMax, &NodeRectangle::SetAnchorMax>("anchorMax", "0.5 0.5"),
    RectangleAttribute<&NodeRectangle::Pivot, &NodeRectangle::SetPivot>("pivot", "0.5 0.5"),
    RectangleAttribute<&NodeRectangle::AnchoredPosition, &NodeRectangle::SetAnchoredPosition>("place", "0 0"),
    RectangleAttribute<&NodeRectangle::SizeDelta, &NodeRectangle::SetSizeDelta>("size", "100 100"),
};

}  // namespace

// The span leads to a constant table that lasts as long as the program, so callers may keep it.
std::span<const NodeAttribute> NodeAttributes() {
  return kNodeAttributes;
}
std::span<const NodeAttribute> RectangleAttributes() {
  return kRectangleAttributes;
}

}  // namespace Engine
