#include "story/screens/UITalk.h"

#include <algorithm>

#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/scene/Node.h"
#include "engine/text/Text.h"
#include "engine/values/Characters.h"
#include "engine/values/Numbers.h"
#include "story/graph/EventManager.h"
#include "ui/root/paths/Searches.h"

void UITalk::OnStart() {
  constexpr float kDefaultSpeed = 0.2f;
  if (!(SpreadSpeed > 0)) SpreadSpeed = kDefaultSpeed;
  if (const Engine::Node* label = ContextText ? nullptr : MVUI::FindTrans(&GetNode(), "Context")) {
    ContextText = label->Get<Engine::Text>();
  }
  if (!ContextText) {
    return Engine::Log::Error("prefab:" + GetNode().Name() + " 上的UITalkEventListener的ContextText未赋值");
  }
  ContextStr = ContextText->GetText();
  ContextText->SetText("");
}

void UITalk::OnFrame() {
  totalTime += Engine::Clock::Delta();
  const int32_t length = Engine::UnitCount(ContextStr);
  const int32_t shown = std::clamp(Engine::ToInteger(totalTime / SpreadSpeed, length), 0, length);
  if (!ContextText || shown == curShowLength) return;
  curShowLength = shown;
  ContextText->SetText(Engine::CutToUnits(ContextStr, shown));
}

void UITalk::OnPointerClick(Engine::PointerEvent&) {
  EventManager::GetInstance()->DispatchEvent(GameEvent::Talk_End);
}
