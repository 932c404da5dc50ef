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
  type.ExtensionProperty<&Read<&Rect::AnchorMin>, &Write<&Rect::SetAnchorMin, Vector2>>("anchorMin")
      .ExtensionProperty<&Read<&Rect::AnchorMax>, &Write<&Rect::SetAnchorMax, Vector2>>("anchorMax")
      .ExtensionProperty<&Read<&Rect::Pivot>, &Write<&Rect::SetPivot, Vector2>>("pivot")
      .ExtensionProperty<&Read<&Rect::AnchoredPosition>, &Write<&Rect::SetAnchoredPosition, Vector2>>(
          "anchoredPosition")
      .ExtensionProperty<&Read<&Rect::AnchoredPosition>, &Write<&Rect::SetAnchoredPosition, Vector2>>(
          "place")  // the templates' word
      .ExtensionProperty<&Read<&Rect::AnchoredPosition3>, &Write<&Rect::SetAnchoredPosition3, Vector3>>(
          "anchoredPosition3D")
      .ExtensionProperty<&Read<&Rect::SizeDelta>, &Write<&Rect::SetSizeDelta, Vector2>>("sizeDelta")
      .ExtensionProperty<&Read<&Rect::OffsetMin>, &Write<&Rect::SetOffsetMin, Vector2>>("offsetMin")
      .ExtensionProperty<&Read<&Rect::OffsetMax>, &Write<&Rect::SetOffsetMax, Vector2>>("offsetMax")
      .ExtensionProperty<&Read<&Rect::Size>, &Write<&Rect::SetSize, Vector2>>("size");
  type.ExtensionProperty<&Read<&Rect::Rect>>("rect").Extension<[](Node& node) {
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
  type.Method<&Node::GetPart>("GetComponent").Method<getAll>("GetComponents").Method<add>("AddComponent");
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
