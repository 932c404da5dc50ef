#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/text/Font.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Text;
}

// The named looks of texts, read from the built-in table "fonts/font" at the first lookup.
class MVUIFontStyleMgr final : public Engine::Component {
 public:
  struct FontInfo {
    std::string name, text, fontName;
    int32_t fontSize = 0;
    Engine::FontStyle fontStyle = Engine::FontStyle::Normal;
    Engine::Colour fontColor;
    float lineSpacing = 1, opacity = 1;
    bool underline = false;
    bool outline = false;
    Engine::Colour outlineColor;
    Engine::Vector2 outlineOffset;
    bool shadow = false;
    Engine::Colour shadowColor;
    Engine::Vector2 shadowOffset;  // y is down
    bool gradient = false;
    Engine::Colour gradientFromColor, gradientToColor;
  };

  static void Describe(Engine::TypeInfo<MVUIFontStyleMgr>& type);

  static void Init();                                                          // reads the table anew
  static std::shared_ptr<const FontInfo> GetFontInfo(std::string_view style);  // null for an unknown style
  // Adds the effects that the style has and removes none. An unknown style gives the default look, and null.
  static std::shared_ptr<const FontInfo> SetFontInfo(Engine::Text& text, std::string_view style);

  static Engine::Colour Str2Color(std::string_view text, const Engine::Colour& fallback);  // with or without "#"
  // What stands between the first `start` and the next `end`; empty when either is missing.
  static std::string FindStr(std::string_view src, std::string_view start, std::string_view end);
};

// Has no effect. Older templates still carry it.
class MVUIFontLoader final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUIFontLoader>& type);
};

// Has no effect. Older templates still carry it.
class UISpriteDefine final : public Engine::Component {
 public:
  struct Simple {
    static constexpr std::string_view UI_Fill_Orange = "PNG/AA/UI_Fill_Orange";
    static constexpr std::string_view UI_Frame_Transparent = "PNG/AA/UI_Frame_Transparent";
  };

  static void Describe(Engine::TypeInfo<UISpriteDefine>& type);
};
