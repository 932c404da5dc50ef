#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Texture.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "ui/widgets/atlas/RectanglePacker.h"

namespace Engine {
class Node;
class Sprite;
}  // namespace Engine

namespace DynamicAtlas {

// Copies the textures of small sprites into one shared texture while the game runs, so that their images can be drawn
// together. When it gets full, the oldest sprites that no active node shows give their room to new ones.
class MVDynamicAtlas {
 public:
  static constexpr int32_t AtlasSize = 2048, AtlasPadding = 1;
  static constexpr Engine::TextureFormat AtlasFormat = Engine::TextureFormat::Etc2Rgba8;
  static constexpr float pixelsPerUnit = 100;
  static constexpr int64_t packTextureSizeLimit = 262144;  // textures of so many pixels or more stay as they are
  static constexpr float MaxFillRate = 0.7f;               // above it sprites are evicted
  static constexpr float MinTargetFillRate = 0.3f, MaxTargetFillRate = 0.5f;  // down to a rate between these
  static constexpr float LeaveForItemFillRateRatio = 1.2f;

  static MVDynamicAtlas& Instance();
  static bool SupportDynamicAtlas();

  Engine::Callback<void()> OnProcessCompleted;  // after each sprite of the atlas's format

  // A sprite of another format is ignored, and so is one that finds no room. A key that is packed anew loses its old
  // sprite.
  void AddSprite(std::string_view key, Engine::Sprite* sprite);
  // Null for an unknown key. The sprite is not evicted while `trans` is active.
  Engine::Sprite* GetSprite(std::string_view key, Engine::Node* trans = nullptr);
  // Destroys all sprites, also those that were too large and kept as they are.
  void Dispose();
  float GetFillRate() const { return m_lastPacker.GetFillRate(); }

 private:
  struct CacheItem {
    Engine::Ref<Engine::Sprite> sprite;
    std::optional<IntegerRectangle> rect;  // none when it is not packed
    std::vector<Engine::Ref<Engine::Node>> transSet;

    void AddTrans(Engine::Node& trans);
    bool HasUsingTrans() const;
  };

  static bool ShouldTextureBePacked(const Engine::Texture& texture);
  void UpdateAtlas(const std::string& key, const Engine::Texture2D& texture);
  void MakeRoomFor(const Engine::Texture& texture);
  void Forget(const std::string& key);

  Engine::Dictionary<std::string, CacheItem> m_cacheSpriteDict;
  std::vector<std::string> m_atlasItemList;  // the packed keys, the oldest first
  Engine::Ref<Engine::Texture2D> m_lastAtlas;
  RectanglePacker m_lastPacker{AtlasSize, AtlasSize, AtlasPadding};
};

}  // namespace DynamicAtlas
