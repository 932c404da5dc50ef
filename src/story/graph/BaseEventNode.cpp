/*
 * Holds a story node back until the designers' events it waits for have arrived, and sends its own
 * when it finishes. Entering copies EnterEvents into a working list, each global event crosses one
 * entry off, and the empty list opens the gate.
 */
#include "story/graph/BaseEventNode.h"

#include <algorithm>

bool Story::AwaitedEvents::Arrive(const Engine::Value& event) {
  const std::string* name = event.Find<std::string>();
  const auto entry = name ? std::ranges::find(names, *name) : names.end();
  if (entry == names.end()) return false;
  // Erases one entry only: of "a" and "a", the first arrival leaves one "a" to wait for.
  names.erase(entry);
  return true;
}

std::vector<std::string> BaseEventNode::AwaitedEvents() const {
  return IsRunning() ? enterList.names : EnterEvents;
}

void BaseEventNode::OnEnter() {
  StoryBaseNode::OnEnter();
  isEnter = false;
  enterList = {EnterEvents};
  m_listeners.Add(GameEvent::Global_Event, {this, &BaseEventNode::OnGlobalEvent});
  if (EnterEvents.empty()) OpenGate();
}

void BaseEventNode::OnGlobalEvent(const Engine::Value& value) {
  enterList.Arrive(value);
  // Later events find the list empty too, so isEnter keeps OnEnterConditionMet from running twice
  // in one entry.
  if (enterList.names.empty() && !isEnter) OpenGate();
}

void BaseEventNode::OpenGate() {
  isEnter = true;
  OnEnterConditionMet();
}

void BaseEventNode::OnFinish() {
  if (!IsRunning()) return;  // a late callback of a screen
  StoryBaseNode::OnFinish();
  DispatchSendEvents();
}

void BaseEventNode::DispatchSendEvents() const {
  const std::vector<std::string> events = SendEvents;  // a copy, because a listening script may change the field
  for (const std::string& event : events) EventManager::GetInstance()->DispatchEvent(GameEvent::Global_Event, event);
}
