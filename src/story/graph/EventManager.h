#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

#include "base/runtime/LiveEventLists.h"
#include "engine/scene/Ref.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

namespace Engine {
class Node;
}

// The keys without a comment are neither raised nor heard by the runtime.
enum class GameEvent : int32_t {
  VIDEO_PLAYEND,
  AVPROVIDEO_PLAYEND,  // a video that doesn't loop has ended: its file
  SELECT_OPTION,       // the index of the chosen option
  TIMELINE_END,        // a story's timeline has stopped: its node; null ends all that run
  EVENT_Timeline_ShowGuide,
  EVENT_Scene_Handle,
  FightGame_End,
  Global_Event,   // a designer's event: its name
  Timeline_Stop,  // a timeline wants to pause: the index, as a string, of what it waits for
  Talk_End,       // a tap on a talk: its node; null ends all that are open
  UI_Touch_Event,
  UI_Drag_Event,
  UI_PointerDown_Event,
  UI_PointerUp_Event,
  Stat
};

// The stories' own event bus, over which screens, timelines and buildings talk to the running nodes. It outlives
// reloads. A listener that is added twice, or removed without being there, is an error line and changes nothing.
class EventManager {
 public:
  // The bus.
  static EventManager* GetInstance();

  // Calls the function with the value of each event of that kind.
  void AddListener(GameEvent key, MavoGame::FGEventDelegate func);
  // Removes a function that AddListener was given.
  void RemoveListener(GameEvent key, const MavoGame::FGEventDelegate& func);
  // Sends an event with a value. Those of the designers are GameEvent.Global_Event with their name.
  void DispatchEvent(GameEvent key, const Engine::Value& value = {});
  // Sends an event of a screen or a timeline, so that of several steps that run side by side only its own obeys.
  void DispatchFrom(Engine::Node& source, GameEvent key, const Engine::Value& value);
  // Where the event that is being sent comes from; null unless it was DispatchFrom.
  Engine::Node* Source() const { return m_sending.source; }
  // The step that shows the source takes the event, because it may have left when the others are asked.
  void Take() { m_sending.isTaken = true; }
  bool IsTaken() const { return m_sending.isTaken; }
  int32_t ListenerCount() const { return eventDics.ListenerCount(); }

  // The designers' events are counted, so that a step can tell which ones it has missed.
  uint32_t EventCount() const { return m_eventCount; }
  // The number of the last one of that name since ForgetEvents; 0 when there was none.
  uint32_t LastEvent(const std::string& name) const;
  void ForgetEvents() { m_lastEvents.clear(); }

  static void Describe(Engine::TypeInfo<EventManager>& type);

 private:
  struct Sending {
    Engine::Ref<Engine::Node> source;
    bool isTaken = false;
  };
  void Dispatch(Engine::Node* source, GameEvent key, const Engine::Value& value);

  MavoGame::LiveEventLists eventDics;
  Sending m_sending;
  std::unordered_map<std::string, uint32_t> m_lastEvents;
  uint32_t m_eventCount = 0;
};
