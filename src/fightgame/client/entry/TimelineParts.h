#pragma once

#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/animation/Timeline.h"
#include "engine/scene/Component.h"

// What timelines and animations of the fight game can contain, beyond the engine's own tracks:
//
//   <MavoGame.TimelineEventTrack name="events">
//     <MavoGame.EventPlaybelAsset start="2" timelineEvent="1001"/>
//   </MavoGame.TimelineEventTrack>
namespace MavoGame {

// The track of a cutscene on which its events stand.
class TimelineEventTrack final : public Engine::TimelineTrack {
 public:
  static void Describe(Engine::TypeInfo<TimelineEventTrack>& type);
};

// A clip that raises TimelineEvent with its number when it begins.
class EventPlaybelAsset final : public Engine::TimelineClip {
 public:
  std::unique_ptr<Engine::ClipBehaviour> MakeBehaviour() const override;
  static void Describe(Engine::TypeInfo<EventPlaybelAsset>& type);

  int32_t timelineEvent = 0;
};

// A point of a cutscene to which another marker can jump.
class DestinationMarker final : public Engine::TimelineMarker {
 public:
  static void Describe(Engine::TypeInfo<DestinationMarker>& type);

  bool active = true;
};

// With a JumpReceiver, the timeline goes on at the destination while that is active.
class JumpMarker final : public Engine::TimelineMarker {
 public:
  bool IsEmittedOnce() const override { return emitOnce; }
  bool IsEmittedInEditor() const override { return emitInEditor; }
  static void Describe(Engine::TypeInfo<JumpMarker>& type);

  Engine::Ref<DestinationMarker> destinationMarker;
  bool emitOnce = false, emitInEditor = false;
};

// Lets markers of a cutscene jump to others.
class JumpReceiver final : public Engine::Component, public Engine::TimelineReceiver {
 public:
  void OnMarker(Engine::TimelinePlayer& player, Engine::TimelineMarker& marker) override;
  static void Describe(Engine::TypeInfo<JumpReceiver>& type);
};

// Passes the animation events of a model on to the fight game's event bus.
class FG_AnimationEvent final : public Engine::Component {
 public:
  void DispatchAnimatorEvent(int32_t type);
  void SelectStageId(int32_t stage);  // has no effect; old animations call it
  static void Describe(Engine::TypeInfo<FG_AnimationEvent>& type);

  FG_GameEvent eventType = FG_GameEvent::StartGame;
};

}  // namespace MavoGame
