/*
 * Shows queued award tips in a fixed set of slots. ShowGetAward just adds to the queue;
 * StepItemTips moves the tips in use along the curves and then starts at most one waiting tip. The
 * state of a slot is its curTime: kFree, or the seconds that its tip has run. InitItemTips must
 * come first, as it makes the slots and finds the curves, without which nothing steps.
 */
#include "fightgame/view/hud/tips/ItemTips.h"

#include "assets/resources/ResMgr.h"
#include "core/scene/TemplateParts.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/content/Instantiate.h"
#include "engine/device/Log.h"
#include "engine/text/Text.h"
#include "engine/values/Numbers.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/panels/UIBase.h"

namespace MavoGame {

void ItemTips::InitItemTips(UIBase& screen) {
  screen.FindParts({{"panel/dynamic/ItemRoot", m_ItemRoot}, {"panel/dynamic/ItemRoot/item", m_ItemPrototype}});
  itemTipAnimCurve = Hud::ComponentOf<ItemTipAnimCurve>(m_ItemRoot);
  while (std::ssize(itemList) < MaxShowCount) itemList.push_back(CreateItemTip());
}

std::shared_ptr<ItemTip> ItemTips::CreateItemTip() {
  Engine::Node* node = m_ItemPrototype ? Engine::Instantiate(*m_ItemPrototype, m_ItemRoot) : nullptr;
  Hud::SetScale(node, 1);
  return std::make_shared<ItemTip>(ItemTip{.itemTrans = node,
                                           .canvasGroup = Hud::ComponentOf<Engine::CanvasGroup>(node),
                                           .UGUIText = Hud::ComponentOf<Engine::Text>(FindPart(node, "text")),
                                           .icon = Hud::ComponentOf<Engine::Image>(FindPart(node, "icon"))});
}

void ItemTips::ResetItemTip(ItemTip& tip) {
  tip.curTime = ItemTip::kFree;
  SetActiveSelf(tip.itemTrans, false);
}

void ItemTips::StepItemTips(float seconds) {
  if (!itemTipAnimCurve) return;
  ItemTip* free = nullptr;
  for (const std::shared_ptr<ItemTip>& tip : itemList) {
    // The last free slot in the list is used. One that Advance frees in this pass is first seen as
    // free in the next.
    if (tip->curTime == ItemTip::kFree) {
      free = tip.get();
    } else if (tip->curTime >= 0) {
      Advance(*tip, seconds);
    } else {
      Engine::Log::Error("ItemTip时间错误:" + Engine::ToText(tip->curTime));
    }
  }
  if (free && !msgQueue.empty()) ShowNext(*free);
}

void ItemTips::Advance(ItemTip& tip, float seconds) {
  const ItemTipAnimCurve& motion = *itemTipAnimCurve;
  tip.curTime += seconds;
  // The end is tested before the division, so a Duration of 0 frees the slot and does not divide
  // by zero.
  if (tip.curTime >= motion.Duration) return ResetItemTip(tip);
  // After 0.5 of 2 seconds this is 0.25, the point at which both curves are read. A missing curve
  // leaves its position or alpha alone.
  const float part = tip.curTime / motion.Duration;
  if (motion.posCurve) {
    PlacePart(tip.itemTrans, motion.startPos + (motion.endPos - motion.startPos) * motion.posCurve->At(part));
  }
  if (motion.alphaCurve && tip.canvasGroup) tip.canvasGroup->SetAlpha(motion.alphaCurve->At(part));
}

void ItemTips::ShowNext(ItemTip& tip) {
  // The queue must not be empty here, which StepItemTips checks. The strings are moved out before
  // the entry is removed.
  const auto [iconName, text] = std::move(msgQueue.front());
  msgQueue.pop_front();
  tip.curTime = 0;
  if (tip.icon) ResMgr::LoadUGUIIcon(iconName, &tip.icon->GetNode());
  SetActiveSelf(tip.itemTrans, true);
  Hud::SetText(tip.UGUIText, text);
}

}  // namespace MavoGame
