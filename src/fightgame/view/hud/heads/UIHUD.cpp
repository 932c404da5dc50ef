/*
 * Lets queued texts fly from a head one after another. Add fills the queue, OnFrame takes a text
 * out at intervals, and Release dresses a finished or new copy of the template and launches it. A
 * clip ends in OnAnimaEnd, a tween in its completion callback, and both reach Land, which hides
 * the number and frees its index. Indices stay valid because m_InstGoList only grows until the
 * emitter is destroyed.
 */
#include "fightgame/view/hud/heads/UIHUD.h"

#include <cmath>
#include <utility>

#include "base/runtime/OverrideFunction.h"
#include "engine/content/Instantiate.h"
#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Numbers.h"
#include "engine/values/Value.h"
#include "fightgame/view/hud/heads/UIPanelHead.h"
#include "fightgame/view/widgets/UIAnimationHelp.h"

namespace MavoGame {
namespace {

constexpr float kFlightSeconds = 0.8f;
constexpr float kLargestSidewaysOffset = 80;

}  // namespace

void UIHUD::OnStart() {
  m_item = GetNode().Find("item");
  if (m_item) OverrideFunction::SetActiveNew(m_item, false);
}

void UIHUD::OnDestroyed() {
  // Numbers usually hang under the screen's root, not under this node, so they wouldn't go with
  // it. The list is emptied first, so a callback during the destruction finds no number.
  for (const Number& number : std::exchange(m_InstGoList, {})) Engine::Destroy(number.node);
  m_cacheList.clear();
}

void UIHUD::Add(std::string txt, Engine::Vector2 pos, int32_t fontSize) {
  m_tempList.push_back({std::move(txt), pos, fontSize});
}

void UIHUD::OnFrame() {
  if (m_tempList.empty()) return;
  // Time counts only while texts wait. With frames of 0.04 s and a limit of 0.1 s, a text leaves
  // on the third frame, at 0.12 s.
  m_curTime += Engine::Clock::Delta();
  if (!(m_curTime > m_maxTime)) return;
  m_curTime = 0;
  const HUDInfo info = std::move(m_tempList.front());
  m_tempList.pop_front();
  // Without a template the text is dropped, as it has already left the queue.
  if (m_item) Release(info);
}

void UIHUD::Release(const HUDInfo& info) {
  const size_t index = TakeNumber();
  const Number number = m_InstGoList[index];
  // A reused number still has the place and scale at which its last flight ended.
  if (number.movingPart) {
    number.movingPart->SetLocalPosition({});
    number.movingPart->SetLocalScale(Engine::Vector3::One);
  }
  if (number.label) {
    number.label->SetFontSize(info.fontSize);
    number.label->SetText(info.txt);
  }
  // Under the type's root it no longer follows the creature. It takes only its position from the head, whose scale is 0
  // by the time the number of a deadly hit leaves.
  UIPanelHead* screen = GetNode().GetAbove<UIPanelHead>(true);
  Engine::Node* root = screen ? screen->GetHudTextRoot(HudType) : &GetNode();
  if (number.node->Parent() != root) number.node->SetParent(root, false);
  // Comes after the change of parent and goes through world space, because the emitter and the
  // root have different local spaces.
  number.node->SetPosition(GetNode().ToWorld(info.pos));
  number.node->SetLocalRotation({});
  OverrideFunction::SetActiveNew(number.node, true);
  Launch(index);
}

size_t UIHUD::TakeNumber() {
  while (!m_cacheList.empty()) {
    const size_t index = m_cacheList.front();
    m_cacheList.pop_front();
    // A number whose node was destroyed elsewhere is skipped, but its entry stays so that the
    // other indices don't shift.
    if (m_InstGoList[index].node) return index;
  }
  Engine::Node* node = Engine::Instantiate(*m_item, &GetNode());
  node->SetActive(true);
  Engine::Node* movingPart = node->Find("item");
  Engine::Text* label = (movingPart ? movingPart : node)->GetBelow<Engine::Text>(true);
  m_InstGoList.push_back({node, movingPart, label, UIAnimationHelp::Get(*node)});
  return m_InstGoList.size() - 1;
}

void UIHUD::Launch(size_t index) {
  Number& number = m_InstGoList[index];
  const float offsetX = Engine::Random::Shared().Between(-kLargestSidewaysOffset, kLargestSidewaysOffset);
  // Marks the number as flying. It must be set before the clip or tween starts, since Land ignores
  // a number without it.
  number.offsetX = offsetX;
  if (number.clips) {
    // OnAnimaEnd recognises a number by its node, so the clip has to carry that node.
    number.clips->m_param = number.node;
    number.clips->Init();
    number.clips->Play({this, &UIHUD::OnAnimaEnd});
    return;
  }
  // Captures the part and the index, not `number`, because a later copy can make the vector move
  // its elements.
  const auto move = [this, movingPart = number.movingPart, offsetX](float value) {
    if (movingPart) PlaceOnArc(*movingPart, offsetX, value);
  };
  Engine::Tweens::Count(0, 1, kFlightSeconds, {this, move})->SetTarget(number.node)->OnComplete({this, [this, index] {
                                                                                                   Land(index);
                                                                                                 }});
}

void UIHUD::OnItemMove(Engine::Node& trans, float value) {
  float offsetX = defaultOffestX;
  for (const Number& number : m_InstGoList) {
    if (number.movingPart == &trans || number.node == &trans) offsetX = number.offsetX.value_or(offsetX);
  }
  if (std::isfinite(value)) PlaceOnArc(trans, offsetX, value);
}

// With baseY 400 and baseA 1000 the height is 400v - 500v², which peaks at 80 for v = 0.4 and ends
// at -100. The scale grows from 0.5 to 1 until the peak: at v = 0.2 it is 0.75.
void UIHUD::PlaceOnArc(Engine::Node& movingPart, float offsetX, float value) const {
  movingPart.SetLocalPosition({offsetX * value, baseY * value - baseA * 0.5f * value * value, baseZ * value});
  const float peak = baseY / baseA;
  const float scale = value < peak ? 0.5f + value / (2 * peak) : 1;
  if (movingPart.LocalScale().x != scale) movingPart.SetLocalScale({scale, scale, scale});
}

void UIHUD::OnAnimaEnd(const Engine::Value& obj) {
  const Engine::Object* object = obj.AsObject();
  for (size_t index = 0; object && index < m_InstGoList.size(); ++index) {
    if (m_InstGoList[index].node.Get() != object) continue;
    // Stops a tween still running on the node before landing, so it can't move the number after
    // its reuse.
    Engine::Tweens::Kill(m_InstGoList[index].node);
    Land(index);
  }
}

void UIHUD::Land(size_t index) {
  Number& number = m_InstGoList[index];
  // Only the first landing of a flight counts. A second would put the index into the cache twice,
  // and two texts would share one node.
  if (!std::exchange(number.offsetX, std::nullopt)) return;
  OverrideFunction::SetActiveNew(number.node, false);
  m_cacheList.push_back(index);
}

}  // namespace MavoGame
