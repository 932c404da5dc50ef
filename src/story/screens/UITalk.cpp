/*
 * Types a text out over time: OnStart takes the written text and empties the label, and OnFrame
 * shows the units that are due. A tap reports Talk_End even while text is still missing.
 */
#include "story/screens/UITalk.h"

#include <algorithm>

#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"
#include "engine/scene/Node.h"
#include "engine/text/Text.h"
#include "engine/text/TextReveal.h"
#include "engine/values/Numbers.h"
#include "story/graph/EventManager.h"
#include "ui/root/paths/Searches.h"

void UITalk::OnStart() {
  constexpr float kDefaultSpeed = 0.2f;
  // Written this way it also catches NaN, besides zero and negative values; OnFrame divides by it.
  if (!(SpreadSpeed > 0)) SpreadSpeed = kDefaultSpeed;
  if (const Engine::Node* label = ContextText ? nullptr : MVUI::FindTrans(&GetNode(), "Context")) {
    ContextText = label->Get<Engine::Text>();
  }
  if (!ContextText) {
    return Engine::ReportMistake("prefab:" + GetNode().Name() + " 上的UITalkEventListener的ContextText未赋值");
  }
  ContextStr = ContextText->WrittenUnits();
  ContextText->SetText("");
}

void UITalk::OnFrame() {
  totalTime += Engine::Clock::Delta();
  const auto length = static_cast<int32_t>(ContextStr.size());
  // SpreadSpeed is the seconds for one unit: at 0.2, one second makes about five units due.
  const int32_t due = std::clamp(Engine::ToInteger(totalTime / SpreadSpeed, length), 0, length);
  if (!ContextText || m_isTyped || due == curShowLength) return;
  curShowLength = due;
  const std::u16string shown = Engine::RevealUnits(ContextStr, due, ContextText->HasMarkup());
  // Once the whole text is shown, later frames leave the label alone.
  m_isTyped = shown == ContextStr;
  ContextText->SetUnits(shown);
}

void UITalk::OnPointerClick(Engine::PointerEvent&) {
  EventManager::GetInstance()->DispatchEvent(GameEvent::Talk_End, &GetNode());
}
