#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Font;
class Text;
}  // namespace Engine

namespace MavoGame {

// Knows which texts below its node use which shipped font, and gives them a downloaded font of the same name instead.
class UIStaticResHandler final : public Engine::Component {
 public:
  // A shipped font, and the texts that use it.
  struct StaFontData {
    std::string fontName;
    std::vector<Engine::Ref<Engine::Text>> textList;

    static void Describe(Engine::TypeInfo<StaFontData>& type);
  };

  static inline Engine::Ref<UIStaticResHandler> _inst;
  static UIStaticResHandler* Inst() { return _inst; }

  void EditorCollectAllFonts();
  void ReplaceAllSameFonts(Engine::Font* dynamicFont);  // once for each name; the shipped font is unloaded

  void OnCreated() override;
  static void Describe(Engine::TypeInfo<UIStaticResHandler>& type);

  std::vector<std::shared_ptr<StaFontData>> m_staticFontList;  // collected at its creation unless the template has it
};

}  // namespace MavoGame
