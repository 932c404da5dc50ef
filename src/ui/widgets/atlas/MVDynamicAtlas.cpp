/*
 * Copies small textures into one shared atlas texture and hands out sprites that show their part
 * of it; larger ones are cached as they are. AddSprite fills the cache by key, and GetSprite looks
 * a key up and notes the node that uses it. When the atlas is too full, entries without an active
 * user are dropped, oldest first. The sprite dictionary, the list of packed keys and the packer
 * must change together, which Forget sees to for removals.
 */
#include "ui/widgets/atlas/MVDynamicAtlas.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/render/Sprite.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"

namespace DynamicAtlas {
namespace {

struct DynamicAtlasState {
  MVDynamicAtlas atlas;
};

}  // namespace

MVDynamicAtlas& MVDynamicAtlas::Instance() {
  return Engine::FreshState<DynamicAtlasState>().atlas;
}

bool MVDynamicAtlas::SupportDynamicAtlas() {
  return Engine::Device::current.textureCopy != Engine::TextureCopy::None;
}

void MVDynamicAtlas::CacheItem::AddTrans(Engine::Node& trans) {
  // Entries that have become null go first, so the list does not fill up with dead nodes.
  std::erase(transSet, nullptr);
  if (std::find(transSet.begin(), transSet.end(), &trans) == transSet.end()) transSet.emplace_back(&trans);
}

bool MVDynamicAtlas::CacheItem::HasUsingTrans() const {
  // Inactive nodes don't count, so a picture whose users are all hidden can lose its place.
  return std::ranges::any_of(transSet, [](Engine::Node* node) { return node && node->IsActiveInHierarchy(); });
}

bool MVDynamicAtlas::ShouldTextureBePacked(const Engine::Texture& texture) {
  return texture.Width() < AtlasSize && texture.Height() < AtlasSize &&
         int64_t{texture.Width()} * texture.Height() < packTextureSizeLimit;
}

void MVDynamicAtlas::AddSprite(std::string_view key, Engine::Sprite* sprite) {
  const auto* texture = dynamic_cast<const Engine::Texture2D*>(sprite ? sprite->GetTexture() : nullptr);
  if (!texture || texture->Format() != AtlasFormat) return;
  if (ShouldTextureBePacked(*texture)) {
    UpdateAtlas(std::string(key), *texture);
  } else if (!m_cacheSpriteDict.Contains(key)) {
    m_cacheSpriteDict[key].sprite = sprite;
  }
  OnProcessCompleted();
}

void MVDynamicAtlas::UpdateAtlas(const std::string& key, const Engine::Texture2D& texture) {
  if (!m_lastAtlas) m_lastAtlas = Engine::New<Engine::Texture2D>(AtlasSize, AtlasSize, AtlasFormat);
  if (GetFillRate() > MaxFillRate) MakeRoomFor(texture);
  // The count before the insertion is the index of the new rectangle; if packing returns the same
  // count, it found no room.
  const int32_t newest = m_lastPacker.RectangleCount();
  m_lastPacker.InsertRectangle(texture.Width(), texture.Height(), 0);
  if (m_lastPacker.PackRectangles(true) == newest) return;
  const IntegerRectangle rect = m_lastPacker.GetRectangle(newest);
  if (!Engine::Texture2D::CopyPart(texture, 0, 0, rect.width, rect.height, *m_lastAtlas, rect.x, rect.y)) {
    return m_lastPacker.ReturnArea(rect);
  }
  // Replacing waits until the copy has worked, so a failed pack or copy does not cost the key its
  // old entry. The sprite is destroyed before Forget, which removes the item that points to it.
  if (const CacheItem* old = m_cacheSpriteDict.Find(key)) {
    Engine::Destroy(old->sprite);
    Forget(key);
  }
  const Engine::Rectangle pixels{static_cast<float>(rect.x), static_cast<float>(rect.y), static_cast<float>(rect.width),
                                 static_cast<float>(rect.height)};
  m_cacheSpriteDict.Add(key, {Engine::Sprite::Make(m_lastAtlas, pixels, {0, 0}, pixelsPerUnit), rect, {}});
  m_atlasItemList.push_back(key);
}

void MVDynamicAtlas::MakeRoomFor(const Engine::Texture& texture) {
  const float share = static_cast<float>(texture.Width() * texture.Height()) / (AtlasSize * AtlasSize);
  const float target =
      std::clamp(GetFillRate() - share * LeaveForItemFillRateRatio, MinTargetFillRate, MaxTargetFillRate);
  // Forget erases from m_atlasItemList, so the loop walks a copy. New keys are appended, which
  // makes the order oldest first. Entries in use are skipped, so the fill rate may stay above the
  // target.
  for (const std::string& key : std::vector(m_atlasItemList)) {
    if (GetFillRate() <= target) return;
    if (!m_cacheSpriteDict.At(key).HasUsingTrans()) Forget(key);
  }
}

void MVDynamicAtlas::Forget(const std::string& key) {
  // Only packed entries have a rectangle to give back; sprites cached whole have none.
  if (const auto& rect = m_cacheSpriteDict.At(key).rect) m_lastPacker.ReturnArea(*rect);
  std::erase(m_atlasItemList, key);
  m_cacheSpriteDict.Remove(key);
}

Engine::Sprite* MVDynamicAtlas::GetSprite(std::string_view key, Engine::Node* trans) {
  CacheItem* item = m_cacheSpriteDict.Find(key);
  if (!item) return nullptr;
  // A lookup without a node leaves no user behind, so it does not protect the entry from
  // MakeRoomFor.
  if (trans) item->AddTrans(*trans);
  return item->sprite;
}

void MVDynamicAtlas::Dispose() {
  // Sprites cached whole are destroyed too, so the cache acts as their owner. The atlas texture is
  // kept and filled afresh from the reset packer.
  for (const auto& [key, item] : m_cacheSpriteDict) Engine::Destroy(item.sprite);
  m_cacheSpriteDict.Clear();
  m_atlasItemList.clear();
  m_lastPacker.Reset(AtlasSize, AtlasSize, AtlasPadding);
}

}  // namespace DynamicAtlas
