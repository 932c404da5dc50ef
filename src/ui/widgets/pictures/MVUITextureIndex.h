#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"

namespace Engine {
class Sprite;
class SpriteAtlas;
}  // namespace Engine

// The sprites of all UI atlases by their bare names. Of two with one name, that of the atlas which MVUISettings lists
// first is used. It is filled while the game loads, and empty before.
class MVUITextureIndex {
 public:
  static void Init();
  static void UnInit();  // destroys the sprites, which are the index's own copies
  static void AddAtlasToSpriteDict(const Engine::SpriteAtlas& atlas);

  // Null when there is none.
  static Engine::Sprite* LoadSprite(std::string_view spriteName);
  static Engine::SpriteAtlas* GetSpriteAtlas(std::string_view key);

  // The resource manager notes the loading screen's atlas here.
  static std::vector<Engine::Ref<Engine::SpriteAtlas>>& atlasList();

  static bool IsImageType(std::string_view fileName);
};
