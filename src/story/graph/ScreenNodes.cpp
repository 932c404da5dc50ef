/*
 * Runs the steps that load a template through the graph and, except for loaded content, wait for
 * its screen to be answered or closed. The graph records what it loads, and the nodes keep a
 * reference to their screen to match events against it and to notice its loss. Finishing enters
 * the successors inside the call, so a node destroys its screen beforehand or holds it in a local
 * variable.
 */
#include "story/graph/ScreenNodes.h"

#include <algorithm>

#include "engine/content/Template.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Scene.h"
#include "story/graph/StoryGraph.h"
#include "story/screens/CloseAnimation.h"

namespace {

// Scripts may answer the taps on a screen of their own.
bool CanBeTapped(const Engine::Node* screen) {
  return screen && screen->GetBelow<Engine::PointerClickHandler>(true);
}

}  // namespace

// ---- TalkNode ----

void TalkNode::OnEnter() {
  // Listens before the base entry, which may open the gate and even finish the node. Added
  // afterwards, the listener would stay on a node that has already left.
  m_listeners.Add(GameEvent::Talk_End, {this, &TalkNode::OnTalkEnd});
  BaseEventNode::OnEnter();
}

void TalkNode::OnEnterConditionMet() {
  if (Require(talkContext, "talkContext")) {
    curTalkGo = curGraph->LoadUIPrefab(*talkContext);
    // Otherwise falls through to OnFinish, which also destroys the screen that nobody could close.
    if (CanBeTapped(curTalkGo)) return;
    LogError("has a talkContext that can't be tapped, because it has no UITalk");
  }
  OnFinish();
}

void TalkNode::UpdateNode(float) {
  if (isEnter && !curTalkGo) OnFinish();
}

void TalkNode::OnTalkEnd(const Engine::Value& value) {
  const auto* tapped = dynamic_cast<const Engine::Node*>(value.AsObject());
  // An event that names a node outside this talk, or one that has gone, belongs to another talk.
  // An event without any node counts for this one.
  const bool isOther = HasGone(value) || (tapped && curTalkGo && !tapped->IsBelow(*curTalkGo));
  if (isEnter && !isOther) OnFinish();
}

void TalkNode::OnFinish() {
  // The listener and the screen go before the base call, because a successor may lead back here
  // and set up both anew.
  m_listeners.Remove(GameEvent::Talk_End);
  Engine::Destroy(curTalkGo);
  BaseEventNode::OnFinish();
}

// ---- OptionNode ----

void OptionNode::Init() {
  StoryBaseNode::Init();
  if (!UIPrefab) Engine::ReportMistake("选项对应的prefab为空");
}

void OptionNode::OnEnter() {
  StoryBaseNode::OnEnter();
  m_listeners.Add(GameEvent::SELECT_OPTION, {this, &OptionNode::OnSelect});
  if (!Require(UIPrefab, "UIPrefab")) return TakeFirstOption();
  curUIGo = curGraph->LoadUIPrefab(*UIPrefab);
  if (!CanBeTapped(curUIGo)) {
    LogError("has a UIPrefab on which nothing can be chosen, because it has no OptionEventListener");
    return TakeFirstOption();
  }
  curUIGo->SetLocalScale({1, 1, 1});
  curUIGo->SetLocalPosition({});
}

void OptionNode::UpdateNode(float) {
  if (curUIGo) return;
  LogError("has lost its screen without an answer");
  TakeFirstOption();
}

void OptionNode::TakeFirstOption() {
  // Held here because a successor may lead back and put a new screen into curUIGo. The old one is
  // destroyed only after the successors have been entered.
  const Engine::Ref<Engine::Node> screen = curUIGo;
  const auto leads = [](const Engine::GraphPort& port) {
    return port.direction == Engine::GraphPort::Direction::Out && !port.connections.empty();
  };
  // If "exitList 0" has no connection and "exitList 1" has one, the story goes on through 1. With
  // no connected port the node just finishes.
  const auto port = std::ranges::find_if(Ports(), leads);
  port == Ports().end() ? OnFinish() : FinishThrough(*port);
  Engine::Destroy(screen);
}

void OptionNode::OnSelect(const Engine::Value& value) {
  if (!IsRunning() || !TakesEvent()) return;  // it still listens while its successors are entered
  const bool isInteger = value.Is<int32_t>() || value.Is<int64_t>();
  // The integer 2 leads to the port "exitList 2". The text "2" is refused with an error line, and
  // the choice stays open.
  const Engine::GraphPort* port = isInteger ? FindPort("exitList " + value.Text()) : nullptr;
  if (!port) return LogError("has no option \"" + value.Text() + "\"");
  const Engine::Ref<Engine::Node> screen = curUIGo;
  FinishThrough(*port);
  Engine::Destroy(screen);
}

// ---- EventUINode ----

void EventUINode::OnEnter() {
  const uint32_t run = curGraph->RunNumber();
  BaseEventNode::OnEnter();
  if (!curGraph || curGraph->RunNumber() != run || !Require(UIPrefab, "UIPrefab")) return;
  ui = curGraph->LoadUIPrefab(*UIPrefab);
  if (ui) Engine::Log::Info("实例化成功" + ui->Name());
}

void EventUINode::OnEnterConditionMet() {
  // The gate may report again while the screen closes, and that must not start the animation a
  // second time.
  if (playing) return;
  CloseAnimation* animation = ui ? ui->GetBelow<CloseAnimation>() : nullptr;
  playing = animation && animation->Play({this, &EventUINode::OnFinish});
  if (!playing) OnFinish();
}

void EventUINode::UpdateNode(float) {
  if (playing && !ui) OnFinish();  // whoever destroyed the screen took its animation along
}

void EventUINode::Reset() {
  ui = nullptr;
  playing = false;
}

void EventUINode::OnFinish() {
  // Taken before the base call, since a new entry of this node would reset or replace the field.
  const Engine::Ref<Engine::Node> screen = ui;
  BaseEventNode::OnFinish();
  Engine::Destroy(screen);
}

// ---- LoadResNode ----

void LoadResNode::OnEnterConditionMet() {
  if (Require(ResPrefab, "ResPrefab")) curGraph->LoadGamePrefab(*ResPrefab);
  OnFinish();
}
