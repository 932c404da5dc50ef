/*
 * Carries what happens on timelines and in animations into the game. Event clips and animation
 * events go out over FG_EventSystemMgr, and a jump marker moves the player's time.
 */
#include "fightgame/client/entry/TimelineParts.h"

#include "base/runtime/FightDebuger.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/values/Format.h"

namespace MavoGame {
namespace {

class EventPlayableBehaviour final : public Engine::ClipBehaviour {
 public:
  // The number is copied when the behaviour is made, so a later change to the clip does not reach
  // it.
  explicit EventPlayableBehaviour(int32_t event) : curEvent(event) {}
  void OnEntered() override {
    Engine::Log::Error(Engine::Format("OnBehaviourPlay:{0}", curEvent));
    FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::TimelineEvent, curEvent);
  }

 private:
  const int32_t curEvent;
};

}  // namespace

std::unique_ptr<Engine::ClipBehaviour> EventPlaybelAsset::MakeBehaviour() const {
  return std::make_unique<EventPlayableBehaviour>(timelineEvent);
}

void JumpReceiver::OnMarker(Engine::TimelinePlayer& player, Engine::TimelineMarker& marker) {
  const auto* jump = dynamic_cast<const JumpMarker*>(&marker);
  // Other kinds of marker give null from the cast. For those, and for a missing or inactive
  // destination, the timeline simply runs on.
  if (jump && jump->destinationMarker && jump->destinationMarker->active) {
    player.SetTime(jump->destinationMarker->Time());
  }
}

void FG_AnimationEvent::DispatchAnimatorEvent(int32_t type) {
  // The component's eventType selects the event, and the animation's number travels as its
  // argument.
  FG_EventSystemMgr::Instance()->DispatchEvent(eventType, type);
}

void FG_AnimationEvent::SelectStageId(int32_t) {
  Debuger::LogError("FG_AnimationEvent", "此代码已经删除");
}

}  // namespace MavoGame
