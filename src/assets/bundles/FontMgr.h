#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Ref.h"
#include "engine/values/Dictionary.h"

namespace Engine {
class Bundle;
class Font;
}  // namespace Engine

// The fonts of the font bundle, by name. Those that the bundle's configuration names get the characters of the player's
// language into their texture in advance, at the two sizes that the UI uses most.
class FontMgr {
 public:
  static constexpr const char* expansion_configPath = "Assets/AssetRes_BaseBundle/font/config/expansion_config.txt";
  static constexpr const char* languagePath = "Assets/AssetRes_BaseBundle/font/config/font_texture_{0}.txt";

  static FontMgr* GetInsance();
  static void DestroyInst() {}

  void InitData();  // loads the bundle afresh
  void Reset();
  void LoadAssetBundle();

  void AddFont(std::string_view fontName, Engine::Font* font);  // the first font of a name stays
  Engine::Font* GetFont(std::string_view fontName) const;       // null for an unknown name
  Engine::Font* GetFontFromEditor(std::string_view /*fontName*/) const { return nullptr; }

 private:
  Engine::Ref<Engine::Bundle> fontBundle;
  Engine::Dictionary<std::string, Engine::Ref<Engine::Font>> fontDic;
};
