#include "story/screens/EventSenders.h"

#include "engine/scene/Scene.h"

void OptionEventListener::OnPointerClick(Engine::PointerEvent&) {
  CallLater("OnEventFinish", delayTime);
}

void OptionEventListener::OnEventFinish() {
  // After two taps in one frame the second one would answer the next choice.
  if (Engine::IsDoomed(*this)) return;
  EventManager::GetInstance()->DispatchFrom(GetNode(), eventType, eventIndex);
  Engine::Destroy(root);
}

void XNode_AnimationEvent::SendEvent(std::string_view eventIds) {
  EventManager::GetInstance()->DispatchEvent(GameEvent::Global_Event, eventIds);
}

void XNode_AnimationEvent::StopTimeline(std::string_view index) {
  EventManager::GetInstance()->DispatchFrom(GetNode(), GameEvent::Timeline_Stop, index);
}
