#include "story/screens/UIClickListner.h"

#include "engine/device/Log.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/Node.h"

void UIClickListner::SetRoot(Engine::Node* popUp) {
  root = popUp;
}

void UIClickListner::OnPointerClick(Engine::PointerEvent& event) {
  successCb();
  if (PassEventDown) PassEvent(event, Engine::PointerKind::Click);
}

void UIClickListner::OnPointerDown(Engine::PointerEvent& event) {
  if (PassEventDown) PassEvent(event, Engine::PointerKind::Down);
}

void UIClickListner::OnPointerUp(Engine::PointerEvent& event) {
  if (PassEventDown) PassEvent(event, Engine::PointerKind::Up);
}

void UIClickListner::PassEvent(Engine::PointerEvent& event, Engine::PointerKind kind) {
  if (!root || IsDestroyed()) return;
  bool isBehind = false;
  for (const Engine::PointerHit& hit : Engine::Pointers::HitsAt(event.position)) {
    Engine::Node* node = hit.node;
    if (!isBehind) {
      isBehind = node == &GetNode();
    } else if (node && !CheckIsChild(node, root)) {
      Engine::RunEvent(node, kind, event);
      return Engine::Log::Warning("点击事件到了:" + node->Name());
    }
  }
}

bool UIClickListner::CheckIsChild(const Engine::Node* child, const Engine::Node* parent) {
  return child && parent && child->IsBelow(*parent);
}
