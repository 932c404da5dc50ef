/*
 * Links each kind of event to the interface that components derive from to hear it. A constant
 * table holds, for each kind, how to recognise a handler and how to call it; components without
 * that interface can still take part through AnyKindHandler. Handles asks one node, FindHandler
 * climbs until a node says yes, and RunEvent first collects the handlers of a single node and then
 * calls them in turn.
 */
#include "engine/pointer/PointerKind.h"

#include "engine/device/Guarded.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

// How to find the handlers of one kind among components, and to call them.
struct KindRow {
  PointerKind kind;
  bool (*isHandler)(Component& component);
  void (*call)(Component& component, PointerEvent& event);
};

template <class Handler, void (Handler::*Method)(PointerEvent&)>
constexpr KindRow RowOf(PointerKind kind) {
  // The lambdas capture nothing, so they convert to plain function pointers and the row can be
  // constexpr. The second one casts to a reference, which throws for a component of another type,
  // so isHandler has to be asked first.
  return {kind, [](Component& component) { return dynamic_cast<Handler*>(&component) != nullptr; },
          [](Component& component, PointerEvent& event) { (dynamic_cast<Handler&>(component).*Method)(event); }};
}
// For handlers whose method takes no event, such as OnSelect. The type of the method pointer picks
// the overload, and the event is dropped.
template <class Handler, void (Handler::*Method)()>
constexpr KindRow RowOf(PointerKind kind) {
  return {kind, [](Component& component) { return dynamic_cast<Handler*>(&component) != nullptr; },
          [](Component& component, PointerEvent&) { (dynamic_cast<Handler&>(component).*Method)(); }};
}

constexpr KindRow kRows[] = {RowOf<PointerEnterHandler, &PointerEnterHandler::OnPointerEnter>(PointerKind::Enter),
                             RowOf<PointerExitHandler, &PointerExitHandler::OnPointerExit>(PointerKind::Exit),
                             RowOf<PointerDownHandler, &PointerDownHandler::OnPointerDown>(PointerKind::Down),
                             RowOf<PointerUpHandler, &PointerUpHandler::OnPointerUp>(PointerKind::Up),
                             RowOf<PointerClickHandler, &PointerClickHandler::OnPointerClick>(PointerKind::Click),
                             RowOf<BeginDragHandler, &BeginDragHandler::OnBeginDrag>(PointerKind::BeginDrag),
                             RowOf<DragHandler, &DragHandler::OnDrag>(PointerKind::Drag),
                             RowOf<EndDragHandler, &EndDragHandler::OnEndDrag>(PointerKind::EndDrag),
                             RowOf<ScrollHandler, &ScrollHandler::OnScroll>(PointerKind::Scroll),
                             RowOf<SelectHandler, &SelectHandler::OnSelect>(PointerKind::Select),
                             RowOf<DeselectHandler, &DeselectHandler::OnDeselect>(PointerKind::Deselect),
                             RowOf<SubmitHandler, &SubmitHandler::OnSubmit>(PointerKind::Submit),
                             RowOf<CancelHandler, &CancelHandler::OnCancel>(PointerKind::Cancel)};

// Kinds arrive from scripts as numbers, and some name nothing: Submit is 11 and Cancel 16, so 12
// finds no row. Callers have to check for null.
const KindRow* FindRow(PointerKind kind) {
  for (const KindRow& row : kRows) {
    if (row.kind == kind) return &row;
  }
  return nullptr;
}

// What is to be destroyed still hears how earlier events end, but of nothing new.
bool Reaches(const Node& node, PointerKind kind) {
  const bool isEnd = kind == PointerKind::Exit || kind == PointerKind::Up || kind == PointerKind::EndDrag ||
                     kind == PointerKind::Deselect;
  return isEnd || !IsDoomed(node);
}

// A disabled component is no handler, even if its type fits. Only one that lacks the interface is
// asked at run time whether it handles the kind.
bool IsHandler(Component& component, const KindRow& row) {
  if (!component.IsActiveAndEnabled()) return false;
  if (row.isHandler(component)) return true;
  const auto* any = dynamic_cast<AnyKindHandler*>(&component);
  return any && any->Handles(row.kind);
}

// Expects that IsHandler has accepted the component for this row, else the cast below throws. A
// component that offers both ways is called through its own interface alone and so hears the event
// once.
void Call(Component& component, const KindRow& row, PointerEvent& event) {
  if (row.isHandler(component)) {
    row.call(component, event);
  } else {
    dynamic_cast<AnyKindHandler&>(component).OnPointerEvent(row.kind, event);
  }
}

}  // namespace

bool Handles(const Node& node, PointerKind kind) {
  const KindRow* row = FindRow(kind);
  if (!row) return false;
  for (Component* component : node.Components()) {
    if (IsHandler(*component, *row)) return true;
  }
  return false;
}

// Begins with the node itself and ends with null when nobody up to the root handles the kind, or
// when it was given null.
Node* FindHandler(Node* node, PointerKind kind) {
  while (node && !Handles(*node, kind)) node = node->Parent();
  return node;
}

bool RunEvent(Node* node, PointerKind kind, PointerEvent& event) {
  const KindRow* row = FindRow(kind);
  if (!node || !row || !Reaches(*node, kind)) return false;
  ReusableList<Component> handlers;
  // Collected before the first call, because handlers may change the component list or destroy the
  // node. The node is not touched after this loop.
  for (Component* component : node->Components()) {
    if (IsHandler(*component, *row)) handlers->push_back(component);
  }
  // Settled before the calls, so the event counts as handled even if a handler fails or an earlier
  // one disables the rest.
  const bool isHandled = !handlers->empty();
  for (Component* handler : handlers) {
    // An earlier handler may have destroyed or disabled it.
    if (handler->IsActiveAndEnabled()) Guarded([&] { Call(*handler, *row, event); });
  }
  return isHandled;
}

}  // namespace Engine
