#pragma once

#include <cstdint>
#include <string_view>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "story/graph/EventManager.h"

// One option of a choice. Some time after a tap it sends its index, and then destroys the screen.
class OptionEventListener final : public Engine::Component, public Engine::PointerClickHandler {
 public:
  static constexpr GameEvent eventType = GameEvent::SELECT_OPTION;

  Engine::Ref<Engine::Node> root;
  int32_t eventIndex = -1;
  float delayTime = 0;

  void OnPointerClick(Engine::PointerEvent& event) override;
  void OnEventFinish();

  static void Describe(Engine::TypeInfo<OptionEventListener>& type);
};

// What the signals of a story's timeline, and the events of its animations, call.
class XNode_AnimationEvent final : public Engine::Component {
 public:
  void SendEvent(std::string_view eventIds);  // as one event, whatever separators it has
  // Pauses the timeline until the events of that entry of its node's ContinueList have arrived. The first is "0".
  void StopTimeline(std::string_view index);

  static void Describe(Engine::TypeInfo<XNode_AnimationEvent>& type);
};
