/*
 * Runs a pop-up button's callback on a tap and, with PassEventDown set, hands press, release and
 * tap to the node behind. Each event searches the hits under its own position anew.
 */
#include "story/screens/UIClickListner.h"

#include "engine/device/Guarded.h"
#include "engine/device/Log.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/Node.h"

void UIClickListner::SetRoot(Engine::Node* popUp) {
  root = popUp;
}

void UIClickListner::OnPointerClick(Engine::PointerEvent& event) {
  // Found first, because the callback often takes the pop-up away.
  const Engine::Ref<Engine::Node> behind = PassEventDown ? NodeBehind(event.position) : nullptr;
  Engine::Guarded(successCb);
  // With PassEventDown off `behind` is null, and Pass does nothing.
  Pass(behind, event, Engine::PointerKind::Click);
}

void UIClickListner::OnPointerDown(Engine::PointerEvent& event) {
  if (PassEventDown) PassEvent(event, Engine::PointerKind::Down);
}

void UIClickListner::OnPointerUp(Engine::PointerEvent& event) {
  if (PassEventDown) PassEvent(event, Engine::PointerKind::Up);
}

void UIClickListner::PassEvent(Engine::PointerEvent& event, Engine::PointerKind kind) {
  Pass(NodeBehind(event.position), event, kind);
}

Engine::Node* UIClickListner::NodeBehind(Engine::Vector2 screenPoint) const {
  if (!root) return nullptr;
  bool isBehind = false;
  // Relies on hits that run from front to back. With an overlay, this button, the pop-up's
  // background and a shop icon, the overlay comes too early, the button only sets the flag, the
  // background lies below the root, and the icon is returned.
  for (const Engine::PointerHit& hit : Engine::Pointers::HitsAt(screenPoint)) {
    Engine::Node* node = hit.node;
    if (isBehind && node && !CheckIsChild(node, root)) return node;
    isBehind = isBehind || node == &GetNode();
  }
  return nullptr;
}

void UIClickListner::Pass(Engine::Node* node, Engine::PointerEvent& event, Engine::PointerKind kind) {
  if (!node) return;
  // As for a tap of the player, which a button also hears when it hits the button's icon.
  Engine::RunEvent(Engine::FindHandler(node, kind), kind, event);
  Engine::Log::Warning("点击事件到了:" + node->Name());
}

bool UIClickListner::CheckIsChild(const Engine::Node* child, const Engine::Node* parent) {
  return child && parent && child->IsBelow(*parent);
}
