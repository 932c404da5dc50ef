/*
 * Lends out the nodes that show emoji and tells their sizes. A size is read from the end of the
 * resource's name and then remembered by id. A node comes from the pooled list of its id, or is
 * built when that list yields none. A returned node gets an expiry time and moves below the
 * inactive pool node, from where the sweep that Update starts removes it once it is overdue.
 * Pooling needs Init first; before it and after Destroy, a returned node is destroyed instead.
 */
#include "fightgame/view/richtext/UIRichTextMgr.h"

#include <cmath>
#include <vector>

#include "base/runtime/OverrideFunction.h"
#include "engine/canvas/Image.h"
#include "engine/device/Clock.h"
#include "engine/render/Sprite.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "fightgame/view/widgets/UIItem.h"
#include "framework/config/csv/ResourceList.h"
#include "ui/root/windows/MVUIManager.h"

namespace MavoGame {
namespace {

constexpr Engine::Vector2 kPlainEmojiSize{UIRichTextMgr::RICH_TEXT_EMOJI_WIDTH, UIRichTextMgr::RICH_TEXT_EMOJI_HEIGHT};

struct EmojiState {
  Engine::Dictionary<int32_t, std::vector<Engine::Ref<UIRichTextRes>>> m_richTextResCacheMap;
  Engine::Dictionary<int32_t, Engine::Vector2> m_emojiSizePool;
};
EmojiState& Emojis() {
  return Engine::FreshState<EmojiState>();
}

// Other ids would lead to resources that are no emoji.
bool CanBeEmoji(int32_t emojiId) {
  // The upper bound keeps the addition in GetEmojiResId from overflowing: 2147483647 - 7000 =
  // 2147476647 is the last id accepted.
  return emojiId >= 0 && emojiId <= std::numeric_limits<int32_t>::max() - UIRichTextMgr::RICH_TEXT_ICON_ID_START;
}

// Only what follows the last underscore counts: "big_smile_56x40" gives "56x40" and so 56 by 40. A
// name that doesn't fit this form gets the plain size.
Engine::Vector2 EmojiSizeInName(std::string_view name) {
  const size_t underscore = name.rfind('_');
  if (underscore == name.npos || underscore == 0) return kPlainEmojiSize;
  const std::vector<std::string_view> sides = Engine::Split(name.substr(underscore + 1), "x");
  if (sides.size() != 2) return kPlainEmojiSize;
  const float width = Engine::ReadFloat(sides[0]).value_or(0), height = Engine::ReadFloat(sides[1]).value_or(0);
  // A side that can't be read has become 0 and fails here. The sum is finite only if both sides
  // are, so one test covers the two.
  const bool isUsable = width >= 1 && height >= 1 && std::isfinite(width + height);
  return isUsable ? Engine::Vector2(std::trunc(width), std::trunc(height)) : kPlainEmojiSize;
}

Engine::Vector2 EmojiSize(int32_t emojiId) {
  if (const Engine::Vector2* known = Emojis().m_emojiSizePool.Find(emojiId)) return *known;
  const auto info = CanBeEmoji(emojiId) ? ResourceList::GetResInfo(UIRichTextMgr::GetEmojiResId(emojiId)) : nullptr;
  // Only a size whose resource was found is stored, so an id without one is looked up again at the
  // next call.
  return info ? Emojis().m_emojiSizePool.Add(emojiId, EmojiSizeInName(info->strName)) : kPlainEmojiSize;
}

// Takes the node that was returned last. Empty references in the list are dropped on the way, and
// a new node is made once the list has run out.
UIRichTextRes* TakeEmojiNode(int32_t emojiId) {
  for (auto* pooled = Emojis().m_richTextResCacheMap.Find(emojiId); pooled && !pooled->empty();) {
    UIRichTextRes* emoji = pooled->back();
    pooled->pop_back();
    if (emoji) return emoji;
  }
  Engine::Node* node = Engine::Node::Make("rtf_img_" + Engine::ToText(emojiId));
  auto* picture = node->Add<Engine::RawImage>();
  picture->SetTakesHits(false);
  // Without a texture it would be a white box until its picture has loaded.
  if (const Engine::Sprite* nothing = MVUIManager::noneSprite()) picture->SetTexture(nothing->GetTexture());
  return node->Add<UIRichTextRes>();
}

}  // namespace

void UIRichTextRes::SetReadyToDestroy(float cacheTime) {
  m_destroyTime = Engine::Clock::UnscaledTime() + cacheTime;
}

bool UIRichTextRes::NeedDestroy() const {
  // An emoji in use has the largest float as its time and so is never due.
  return m_destroyTime < Engine::Clock::UnscaledTime();
}

void UIRichTextMgr::Init() {
  if (!m_richtextPoolTrans) m_richtextPoolTrans = Engine::Node::Make(RICH_TEXT_RES_POOL_NODE);
  OverrideFunction::SetActiveNew(m_richtextPoolTrans, false);
  m_isRuntime = true;
}

void UIRichTextMgr::Update() {
  // Sweeps are ten seconds apart, so a node can wait for nearly twenty: after a sweep at 100, one
  // returned at 101 is due after 111, outlives the sweep just past 110 and goes with the one just
  // past 120.
  if (Engine::Clock::UnscaledTime() <= m_nextCheckCacheTime) return;
  CheckAllCacheImgsToDestroy();
  m_nextCheckCacheTime = Engine::Clock::UnscaledTime() + RICH_TEXT_RES_ITEM_CACHE_TIME;
}

// Empty lists go too, since players choose the ids.
void UIRichTextMgr::CheckAllCacheImgsToDestroy() {
  auto& pool = Emojis().m_richTextResCacheMap;
  for (const int32_t emojiId : pool.Keys()) {
    std::erase_if(pool[emojiId], [](UIRichTextRes* emoji) {
      if (emoji && !emoji->NeedDestroy()) return false;
      if (emoji) Engine::Destroy(&emoji->GetNode());
      return true;
    });
    if (pool[emojiId].empty()) pool.Remove(emojiId);
  }
}

void UIRichTextMgr::Destroy() {
  Engine::Destroy(m_richtextPoolTrans);
  m_richtextPoolTrans = nullptr;
  // The pooled nodes go with their parent, so the lists must not offer them to TakeEmojiNode any
  // more.
  Emojis().m_richTextResCacheMap.Clear();
  m_isRuntime = false;
}

void UIRichTextMgr::FetchRichImgResDetail(AssetData& rawData) {
  const Engine::Vector2 size = EmojiSize(rawData.emojiId);
  rawData.width = size.x;
  rawData.height = size.y;
}

UIRichTextRes* UIRichTextMgr::CreateRichImgTrans(const AssetData& rawData, Engine::Node& parent, float lineDataZ) {
  UIRichTextRes* emoji = TakeEmojiNode(rawData.emojiId);
  emoji->SetInUse();
  // The id decides which list the node joins when it is handed back.
  emoji->m_id = rawData.emojiId;

  Engine::Node& node = emoji->GetNode();
  node.SetParent(&parent, false);
  node.SetLayer(parent.Layer());
  Engine::NodeRectangle& rect = node.MakeRect();
  // The centred pivot makes x and y the place of the emoji's middle. The two equal anchors keep
  // its size from stretching with the parent.
  rect.SetPivot({0.5f, 0.5f});
  rect.SetAnchorMin({0, 1});
  rect.SetAnchorMax({0, 1});
  rect.SetSize({rawData.width, rawData.height});
  node.SetLocalScale({1, 1, 1});
  node.SetLocalPosition({rawData.x, rawData.y, lineDataZ});
  UIItem::SetRawImage(&node, m_isRuntime && CanBeEmoji(rawData.emojiId) ? GetEmojiResId(rawData.emojiId) : 0);
  return emoji;
}

void UIRichTextMgr::DestroyRichImgTrans(UIRichTextRes* richRes) {
  if (!richRes) return;
  Engine::Node& node = richRes->GetNode();
  if (!m_richtextPoolTrans) return Engine::Destroy(&node);  // nobody would sweep it
  // A node handed back twice must not enter the list twice, or two texts would be given the same
  // one.
  if (node.Parent() == m_richtextPoolTrans) return;
  Emojis().m_richTextResCacheMap[richRes->m_id].push_back(richRes);
  richRes->SetReadyToDestroy(RICH_TEXT_RES_ITEM_CACHE_TIME);
  node.SetParent(m_richtextPoolTrans, false);
}

void UIRichTextMgr::ClearAllRichTextImgs(Engine::Component& richText) {
  for (UIRichTextRes* emoji : richText.GetNode().GetAllBelow<UIRichTextRes>(true)) {
    // Destroying one emoji also destroys those below it, which are still in the list; hence the
    // first test. The second spares the text's own node.
    if (!emoji->IsDestroyed() && &emoji->GetNode() != &richText.GetNode()) Engine::DestroyNow(&emoji->GetNode());
  }
}

}  // namespace MavoGame
