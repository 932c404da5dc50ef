#include "engine/scene/module.h"

#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void Describe(TypeInfo<Object>& type) {
  type.Property<&Object::Id>("id").Property<&Object::IsDestroyed>("isDestroyed");
}

void Describe(TypeInfo<Component>& type) {
  type.Base<Object>()
      .Property<&Component::GetNode>("node")
      .Property<&Component::IsEnabled, &Component::SetEnabled>("enabled")
      .Property<&Component::IsActiveAndEnabled>("isActiveAndEnabled");

  using Options = Component::RoutineOptions;
  type.Method<Pick<RoutineHandle(Routine, Options)>(&Component::StartRoutine)>("StartRoutine")
      .Defaults(0)
      .Method<Pick<RoutineHandle(std::string_view, const Value&, Options)>(&Component::StartRoutine)>("StartRoutine")
      .Defaults(nullptr, 0)
      .Method<&Component::StopRoutine>("StopRoutine")
      .Method<&Component::StopRoutines>("StopRoutines")
      .Method<&Component::StopAllRoutines>("StopAllRoutines");

  type.Method<&Component::CallLater>("CallLater")
      .Defaults(0.0, false)
      .Method<Pick<void(std::string_view)>(&Component::CancelCalls)>("CancelCalls")
      .Method<Pick<void()>(&Component::CancelCalls)>("CancelCalls")
      .Method<&Component::IsCalling>("IsCalling");
}

void Routine::Describe(TypeInfo<Routine>& type) {
  type.Method<&Routine::Step>("Step");
}

void RoutineHandle::Describe(TypeInfo<RoutineHandle>& type) {
  type.Property<&RoutineHandle::IsRunning>("isRunning")
      .Property<&RoutineHandle::HasFailed>("hasFailed")
      .Method<&RoutineHandle::Stop>("Stop");
}

// Scripts reach the rectangle through its node; one without a rectangle throws.
template <auto Get>
auto Read(Node& node) {
  return (NodeRectangle::Of(node).*Get)();
}
template <auto Set, class T>
void Write(Node& node, T value) {
  (NodeRectangle::Of(node).*Set)(value);
}

void DescribeRectangle(TypeInfo<Node>& type) {
  using Rect = NodeRectangle;
  // The lower left anchor as fractions of the parent's rectangle, from 0 to 1. Only nodes with a rectangle have anchors
  // and sizes.
  type.ExtensionProperty<&Read<&Rect::AnchorMin>, &Write<&Rect::SetAnchorMin, Vector2>>("anchorMin")
      // The upper right anchor as fractions of the parent's rectangle, from 0 to 1. Where it differs from the lower
      // one, the node grows with its parent.
      .ExtensionProperty<&Read<&Rect::AnchorMax>, &Write<&Rect::SetAnchorMax, Vector2>>("anchorMax")
      // The point of the rectangle, from 0 to 1, that lies at the node's position and around which it turns and scales.
      .ExtensionProperty<&Read<&Rect::Pivot>, &Write<&Rect::SetPivot, Vector2>>("pivot")
      // The distance from the anchors to the pivot, in UI units.
      .ExtensionProperty<&Read<&Rect::AnchoredPosition>, &Write<&Rect::SetAnchoredPosition, Vector2>>(
          "anchoredPosition")
      // The same as `anchoredPosition`.
      .ExtensionProperty<&Read<&Rect::AnchoredPosition>, &Write<&Rect::SetAnchoredPosition, Vector2>>(
          "place")  // the templates' word
      // `anchoredPosition` with the node's depth.
      .ExtensionProperty<&Read<&Rect::AnchoredPosition3>, &Write<&Rect::SetAnchoredPosition3, Vector3>>(
          "anchoredPosition3D")
      // How much larger the node is than the area between its anchors; its plain size when they are one point.
      .ExtensionProperty<&Read<&Rect::SizeDelta>, &Write<&Rect::SetSizeDelta, Vector2>>("sizeDelta")
      // The distance from the lower left anchor to the rectangle's lower left corner.
      .ExtensionProperty<&Read<&Rect::OffsetMin>, &Write<&Rect::SetOffsetMin, Vector2>>("offsetMin")
      // The distance from the upper right anchor to the rectangle's upper right corner.
      .ExtensionProperty<&Read<&Rect::OffsetMax>, &Write<&Rect::SetOffsetMax, Vector2>>("offsetMax")
      // The width and height in UI units. Setting it keeps the pivot in its place, whatever the anchors are.
      .ExtensionProperty<&Read<&Rect::Size>, &Write<&Rect::SetSize, Vector2>>("size");
  // The rectangle in the node's own space, where the pivot lies at 0.
  type.ExtensionProperty<&Read<&Rect::Rect>>("rect")
      // The four corners in the world: bottom left, top left, top right, bottom right. The list's index begins at 0.
      .Extension<[](Node& node) {
        const auto corners = NodeRectangle::Of(node).WorldCorners();
        return std::vector<Vector3>(corners.begin(), corners.end());
      }>("GetWorldCorners");
}

void Describe(TypeInfo<Node>& type) {
  type.Base<Object>()
      .Property<&Node::Name, &Node::SetName>("name")
      .Property<&Node::Tag, &Node::SetTag>("tag")
      .Property<&Node::Layer, &Node::SetLayer>("layer")
      .Property<&Node::IsActive, &Node::SetActive>("active")
      .Property<&Node::IsActiveInHierarchy>("isActiveInHierarchy")
      .Method<&Node::SetActive>("SetActive");

  type.Property<&Node::Parent>("parent")
      .Property<&Node::ChildCount>("childCount")
      .Property<&Node::SiblingIndex, &Node::SetSiblingIndex>("siblingIndex")
      .Property<&Node::Root>("root")
      .Method<&Node::SetParent>("SetParent")
      .Defaults(true)
      .Method<&Node::Child>("Child")
      .Method<&Node::Find>("Find")
      .Method<&Node::IsBelow>("IsBelow");

  type.Property<&Node::LocalPosition, &Node::SetLocalPosition>("localPosition")
      .Property<&Node::LocalRotation, &Node::SetLocalRotation>("localRotation")
      .Property<&Node::LocalEuler, &Node::SetLocalEuler>("localEuler")
      .Property<&Node::LocalScale, &Node::SetLocalScale>("localScale")
      .Property<&Node::Position, &Node::SetPosition>("position")
      .Property<&Node::Rotation, &Node::SetRotation>("rotation")
      .Property<&Node::Euler, &Node::SetEuler>("euler")
      .Property<&Node::Scale>("scale")
      .Property<&Node::Forward, &Node::SetForward>("forward")
      .Property<&Node::Right, &Node::SetRight>("right")
      .Property<&Node::Up, &Node::SetUp>("up")
      .Method<&Node::ToWorld>("ToWorld")
      .Method<&Node::ToLocal>("ToLocal")
      .Method<&Node::DirectionToWorld>("DirectionToWorld")
      .Method<&Node::DirectionToLocal>("DirectionToLocal")
      .Method<&Node::LookAt>("LookAt")
      .Defaults(Vector3(0, 1, 0))
      .Method<&Node::Translate>("Translate")
      .Defaults(true)
      .Method<&Node::RotateAround>("RotateAround");

  DescribeRectangle(type);

  // These names are also function templates, so the overload's type must be spelt out.
  constexpr std::vector<Component*> (Node::*getAll)(std::string_view) const = &Node::GetAll;
  constexpr Component* (Node::*add)(std::string_view) = &Node::Add;
  type.Method<&Node::GetPart>("GetComponent")
      // All components of that class and of those that derive from it.
      .Method<getAll>("GetComponents")
      // Adds a component by the name of its class and returns it. An unknown class is an error; a second one of a kind
      // that a node can have only once gives nil.
      .Method<add>("AddComponent");
}

void Describe(TypeInfo<Scene>& type) {
  type.Method<&Node::Make>("MakeNode")
      .Defaults(nullptr)
      .Method<&Scene::Roots>("Roots")
      .Method<&Scene::Find>("Find")
      .Method<&Scene::FindById>("FindById")
      .Method<&Scene::KeepThroughScenes>("KeepThroughScenes")
      .Method<&Scene::LayerByName>("LayerByName")
      .Method<&Scene::LayerName>("LayerName")
      .Method<&Destroy>("Destroy")
      .Defaults(0.0)
      .Method<&DestroyNow>("DestroyNow");
}

void DescribeScene(ClassRegistry& registry) {
  registry.Add<Object>();
  registry.Add<Component>();
  registry.Add<Node>();
  registry.Add<Scene>();
  registry.Add<Routine>();
  registry.Add<RoutineHandle>();
  registry.Add<Component::RoutineOptions>();
}

}  // namespace Engine
