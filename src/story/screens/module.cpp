/*
 * Tells the engine's type information about the base class, fields and methods of the story's
 * screen components, and adds these six classes to the class registry. The Describe methods pass
 * member pointers as template arguments, so removing or renaming a member stops the build here.
 * The quoted method names are plain text, which a rename in C++ leaves as it was.
 */
#include "story/module.h"

#include "engine/animation/Animator.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/Node.h"
#include "engine/text/Text.h"
#include "engine/values/Fields.h"
#include "story/screens/CloseAnimation.h"
#include "story/screens/EventSenders.h"
#include "story/screens/SwitchGameMgr.h"
#include "story/screens/UIClickListner.h"
#include "story/screens/UITalk.h"

void UITalk::Describe(Engine::TypeInfo<UITalk>& type) {
  // Base is evaluated first, because its result is the argument of DescribeFields. The private
  // typing state, such as curShowLength, is left out.
  Engine::DescribeFields<&UITalk::ContextText, &UITalk::SpreadSpeed>(type.Base<Engine::Component>());
}

void OptionEventListener::Describe(Engine::TypeInfo<OptionEventListener>& type) {
  using L = OptionEventListener;
  Engine::DescribeFields<&L::root, &L::eventIndex, &L::delayTime>(type.Base<Engine::Component>());
  type.Method<&L::OnEventFinish>("OnEventFinish");
}

void XNode_AnimationEvent::Describe(Engine::TypeInfo<XNode_AnimationEvent>& type) {
  type.Base<Engine::Component>()
      .Method<&XNode_AnimationEvent::SendEvent>("SendEvent")
      .Method<&XNode_AnimationEvent::StopTimeline>("StopTimeline");
}

void CloseAnimation::Describe(Engine::TypeInfo<CloseAnimation>& type) {
  Engine::DescribeFields<&CloseAnimation::Animator, &CloseAnimation::StateName>(type.Base<Engine::Component>());
  type.Method<&CloseAnimation::Play>("Play");
}

void UIClickListner::Describe(Engine::TypeInfo<UIClickListner>& type) {
  Engine::DescribeFields<&UIClickListner::PassEventDown>(type.Base<Engine::Component>());
  type.Method<&UIClickListner::SetCallBack>("SetCallBack")
      .Method<&UIClickListner::SetRoot>("SetRoot")
      .Method<&UIClickListner::PassEvent>("PassEvent")
      .Method<&UIClickListner::CheckIsChild>("CheckIsChild");
}

// The members instance and FightGameObjects are entered by name through State, not through
// DescribeFields like the fields of the classes above.
void SwitchGameMgr::Describe(Engine::TypeInfo<SwitchGameMgr>& type) {
  type.Base<Engine::Component>()
      .State<&SwitchGameMgr::instance>("instance")
      .State<&SwitchGameMgr::FightGameObjects>("FightGameObjects")
      .Method<&SwitchGameMgr::GetInstance>("GetInstance")
      .Method<&SwitchGameMgr::ShowFightGame>("ShowFightGame")
      .Method<&SwitchGameMgr::PlayFightGame>("PlayFightGame")
      .Method<&SwitchGameMgr::OnFightGameEnd>("OnFightGameEnd");
}

// A further screen component needs a line here besides its own Describe.
void DescribeStoryScreens(Engine::ClassRegistry& registry) {
  registry.Add<UITalk>();
  registry.Add<OptionEventListener>();
  registry.Add<XNode_AnimationEvent>();
  registry.Add<CloseAnimation>();
  registry.Add<UIClickListner>();
  registry.Add<SwitchGameMgr>();
}
