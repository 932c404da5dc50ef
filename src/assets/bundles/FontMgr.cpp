/*
 * Loads the font bundle, records its fonts by name and asks the configured ones for a language's
 * characters in advance. InitData clears the old fonts and bundle before LoadAssetBundle fills
 * them again; GetFont reads the result.
 */
#include "assets/bundles/FontMgr.h"

#include <algorithm>

#include "assets/bundles/BaseBundleMgr.h"
#include "assets/bundles/CloseBundle.h"
#include "assets/update/Load.h"
#include "core/account/LoginModel.h"
#include "engine/content/BasicAssets.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/text/Font.h"
#include "engine/values/Characters.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"

namespace {

std::optional<std::string> TextInBundle(Engine::Bundle& bundle, std::string_view path) {
  const auto* text = bundle.Load<Engine::TextAsset>(path);
  return text ? std::optional(text->Text()) : std::nullopt;
}

}  // namespace

FontMgr* FontMgr::GetInsance() {
  struct Instance : FontMgr {};
  return &Engine::FreshState<Instance>();
}

void FontMgr::InitData() {
  Engine::Log::Error("[FontMgr] 初始化");
  Reset();
  LoadAssetBundle();
}

void FontMgr::Reset() {
  // The fonts come from the bundle, so they leave the dictionary before it unloads them.
  fontDic.Clear();
  Assets::CloseBundle(fontBundle, Assets::BundleAssets::Unload);
}

void FontMgr::LoadAssetBundle() {
  // A second call without a Reset keeps the fonts of the first.
  Assets::CloseBundle(fontBundle, Assets::BundleAssets::Keep);
  fontBundle = Load(BaseBundleMgr::BaseBundlePkgName, BaseBundleMgr::kFontBundle, true).assetBundle();
  if (!fontBundle) return Engine::Log::Error("字体bundle加载不存在");

  Engine::Guarded([this] {
    // The views in prepared may point into this string, so it has to live as long as they do.
    const std::string configuration = TextInBundle(*fontBundle, expansion_configPath).value_or("");
    const std::vector<std::string_view> prepared = Engine::Split(Engine::Trim(configuration), "|");
    auto characters = TextInBundle(*fontBundle, Engine::Format(languagePath, LoginModel::GetCurLanguageString()));
    // A language without a character file falls back to the English one. If that is missing too,
    // fonts are still added, but none is prepared.
    if (!characters) characters = TextInBundle(*fontBundle, Engine::Format(languagePath, "english"));

    for (Engine::Asset* asset : fontBundle->LoadAll(Engine::ClassOf<Engine::Font>())) {
      auto* font = static_cast<Engine::Font*>(asset);
      AddFont(font->Name(), font);
      // A font is prepared only if its whole name is in the list; AddFont has already run, so the
      // others can be found too.
      if (!characters || std::ranges::find(prepared, font->Name()) == prepared.end()) continue;
      for (const int32_t size : {22, 20}) font->Request(Engine::ToUnits(*characters), size, Engine::FontStyle::Normal);
    }
  });
}

void FontMgr::AddFont(std::string_view fontName, Engine::Font* font) {
  if (fontDic.Contains(fontName)) return Engine::Log::Error("[FontMgr] 添加字体重复:" + std::string(fontName));
  fontDic.Add(std::string(fontName), font);
}

Engine::Font* FontMgr::GetFont(std::string_view fontName) const {
  const Engine::Ref<Engine::Font>* font = fontDic.Find(fontName);
  return font ? font->Get() : nullptr;
}
