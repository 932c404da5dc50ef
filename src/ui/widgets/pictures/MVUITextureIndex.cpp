/*
 * Keeps shared dictionaries of sprites by name and atlases by key, and answers look-ups from them.
 * Init requests the atlases that the settings list, and each one that arrives has its sprites
 * copied in before it is noted under its key. The look-ups load nothing themselves: they give null
 * for whatever has not arrived.
 */
#include "ui/widgets/pictures/MVUITextureIndex.h"

#include <algorithm>

#include "assets/resources/ResMgr.h"
#include "base/runtime/GameMistakes.h"
#include "engine/content/AssetKinds.h"
#include "engine/content/Resources.h"
#include "engine/render/Sprite.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"
#include "ui/root/MVUISettings.h"

using Engine::Sprite;
using Engine::SpriteAtlas;

namespace {

struct TextureIndexState {
  Engine::Dictionary<std::string, Engine::Ref<Sprite>> spriteDict;
  Engine::Dictionary<std::string, Engine::Ref<SpriteAtlas>> atlasDict;
  std::vector<Engine::Ref<SpriteAtlas>> atlasList;
};

TextureIndexState& TextureIndex() {
  return Engine::FreshState<TextureIndexState>();
}

void LoadUiAtlas(const std::string& key) {
  const std::string path = ResMgr::ATLAS_UGUI + key;
  // Key and path are captured by value, so they still exist if the atlas arrives after this
  // function has returned.
  const auto add = [key, path](SpriteAtlas* atlas) {
    if (!atlas) return LogMistake("无法加载图集： " + path);
    MVUITextureIndex::AddAtlasToSpriteDict(*atlas);
    TextureIndex().atlasDict.Set(key, atlas);
  };
  // The loading screen is shown before anything has been downloaded.
  key == "Loading" ? add(Engine::Resources::Load<SpriteAtlas>(path)) : ResMgr::LoadSpriteAtlas(path, add);
}

}  // namespace

void MVUITextureIndex::Init() {
  for (const auto& [key, folder] : MVUISettings::AtlasNameAndDir) {
    if (key != "Icon") LoadUiAtlas(key);  // icons are loaded one by one
  }
}

void MVUITextureIndex::UnInit() {
  // The dictionary is emptied first, so no look-up can find a sprite that is being destroyed.
  for (const auto& [name, sprite] : std::exchange(TextureIndex().spriteDict, {})) Engine::DestroyNow(sprite);
}

void MVUITextureIndex::AddAtlasToSpriteDict(const SpriteAtlas& atlas) {
  for (Sprite* sprite : atlas.CopyAll()) {
    // The copies' names end in "(Clone)"; "ok(Clone)" has to be filed as "ok" to be found by its
    // bare name.
    sprite->SetName(Engine::Replace(sprite->Name(), "(Clone)", ""));
    // A new name gets an empty entry here, which is filled below. If the name is taken, the
    // earlier sprite stays and the surplus copy is destroyed, as nothing else would hold it.
    Engine::Ref<Sprite>& known = TextureIndex().spriteDict[sprite->Name()];
    if (known) {
      Engine::DestroyNow(sprite);
    } else {
      known = sprite;
    }
  }
}

Sprite* MVUITextureIndex::LoadSprite(std::string_view spriteName) {
  const Engine::Ref<Sprite>* sprite = TextureIndex().spriteDict.Find(spriteName);
  return sprite ? sprite->Get() : nullptr;
}

SpriteAtlas* MVUITextureIndex::GetSpriteAtlas(std::string_view key) {
  const Engine::Ref<SpriteAtlas>* atlas = TextureIndex().atlasDict.Find(key);
  return atlas ? atlas->Get() : nullptr;
}

std::vector<Engine::Ref<SpriteAtlas>>& MVUITextureIndex::atlasList() {
  return TextureIndex().atlasList;
}

bool MVUITextureIndex::IsImageType(std::string_view fileName) {
  constexpr std::string_view kExtensions[] = {"png", "jpg", "jpeg", "bmp", "tga"};
  // Compared in lower case, so "A.PNG" counts as an image too.
  return std::ranges::count(kExtensions, Engine::ToLower(Engine::EndingOf(fileName))) > 0;
}
