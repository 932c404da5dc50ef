#pragma once

#include <string>
#include <string_view>

// Where each kind of thing lies. Loading, preloading, unloading, white lists and download lists share these.
namespace Assets {

struct Address {
  std::string_view pool;
  std::string path;
  std::string name = {};  // of the object in its bundle; empty when it is named like the path

  Address Named(std::string_view objectName) && { return {pool, std::move(path), std::string(objectName)}; }
  std::string_view Package() const;
};

// All of these lower-case the path and the name.
Address At(std::string_view pool, std::string_view path, std::string_view name = {});
// "<package>/<quality>/<folder><name>"
Address InFolder(std::string_view pool, std::string_view folder, std::string_view name, bool isLowLevel = false);

Address CharacterAt(std::string_view pool, std::string_view name, bool isLowLevel = false);
Address DragonAt(std::string_view name, bool isLowLevel = false);  // all ages of a dragon share a bundle
Address SlgCharacterAt(std::string_view name);
Address EffectAt(std::string_view effect, std::string_view name = {});
Address NamedEffectAt(std::string_view effect);  // its object is named by the end of its path
Address BattleSceneAt(std::string_view name, bool isLowLevel);
Address RpgSceneAt(std::string_view name, bool isLowLevel);  // the object name keeps its case
Address MusicAt(std::string_view name);
// In its package when that lists it, else among the built-in textures, whose paths are taken, too.
Address IconAt(std::string_view name);

// The path under which a pool keeps the object: the bundle's folder and the object's name.
std::string ObjectPath(std::string_view path, std::string_view name);

}  // namespace Assets
