/*
 * Works out the pool, bundle path and object name under which a thing is found, without loading
 * it. The builders all end in At, which lower-cases both texts. Those of models, effects and
 * scenes pass through InFolder, which puts the pool's package and the quality folder in front, and
 * several then set the object's name with Named.
 */
#include "assets/resources/Addresses.h"

#include "assets/files/AssetNames.h"
#include "assets/resources/PoolTable.h"
#include "assets/resources/ResMgr.h"
#include "engine/values/Text.h"

namespace Assets {

std::string_view Address::Package() const {
  return PoolTable::PackageOf(pool);
}

Address At(std::string_view pool, std::string_view path, std::string_view name) {
  return {pool, Engine::ToLower(path), Engine::ToLower(name)};
}

Address InFolder(std::string_view pool, std::string_view folder, std::string_view name, bool isLowLevel) {
  std::string path(PoolTable::PackageOf(pool));
  return At(pool,
            path.append("/").append(ResMgr::GetResPathByResLevel(isLowLevel)).append("/").append(folder).append(name));
}

Address CharacterAt(std::string_view pool, std::string_view name, bool isLowLevel) {
  return InFolder(pool, ResMgr::DIR_PATH_CHARACTOR, name, isLowLevel).Named(Engine::ToLower(name));
}

// The folder is found by the name before its last "_", while the object keeps the whole name.
Address DragonAt(std::string_view name, bool isLowLevel) {
  return InFolder(POOL_TYPE::Charactor, ResMgr::DIR_PATH_DRAGON, BeforeLast(name, '_'), isLowLevel)
      .Named(Engine::ToLower(name));
}

Address SlgCharacterAt(std::string_view name) {
  return InFolder(POOL_TYPE::SLGCharactor, ResMgr::DIR_PATH_SLG_CHARACTOR, name);
}

Address EffectAt(std::string_view effect, std::string_view name) {
  return InFolder(POOL_TYPE::Effect, ResMgr::DIR_PATH_EFFECTS, effect).Named(Engine::ToLower(name));
}

Address NamedEffectAt(std::string_view effect) {
  return EffectAt(effect, ResMgr::GetEffectFileName(effect));
}

Address BattleSceneAt(std::string_view name, bool isLowLevel) {
  return InFolder(POOL_TYPE::BattleScene, ResMgr::DIR_PATH_BATTLE_SCENE, name, isLowLevel);
}

Address RpgSceneAt(std::string_view name, bool isLowLevel) {
  // Named comes after At has lower-cased the rest, so the scene's name stays as given. The path
  // uses the model's name, which is looked up from it.
  return BattleSceneAt(ResMgr::GetRPGBattleSceneModelNameBySceneName(name), isLowLevel).Named(name);
}

Address MusicAt(std::string_view name) {
  return At(POOL_TYPE::Music, std::string(ResMgr::DIR_PATH_MUSIC).append(name));
}

Address IconAt(std::string_view name) {
  const std::string lower = Engine::ToLower(name);
  // The package lists bundles with their extension, so it is added for the question but not to the
  // path.
  const bool isListed =
      ResMgr::HasAssetKey(PoolTable::PackageOf(POOL_TYPE::Texture), std::string(lower).append(kBundleExtension));
  const bool isPath = lower.starts_with(Engine::ToLower(ResMgr::TEXTURE_PATH));
  return At(POOL_TYPE::Texture, isListed || isPath ? lower : ResMgr::TEXTURE_PATH + lower);
}

// "a/hero/red" with the name "red_2" gives "a/hero/red_2". A path without "/" gives the name
// alone, since rfind's npos plus 1 is 0.
std::string ObjectPath(std::string_view path, std::string_view name) {
  return name.empty() ? std::string(path) : std::string(path.substr(0, path.rfind('/') + 1)).append(name);
}

}  // namespace Assets
