/*
 * Reads the font styles from an XML asset and applies them to texts. The first GetFontInfo runs
 * Init, which fills a table by style name that later look-ups share. SetFontInfo takes a style
 * from there, sets the text's font, size, colour and spacing, and adds the effects that the style
 * asks for. A missing style or a malformed attribute leads to defaults instead of an exception.
 */
#include "ui/widgets/text/MVUIFontStyleMgr.h"

#include <algorithm>
#include <optional>

#include "base/runtime/GameMistakes.h"
#include "engine/canvas/Shadow.h"
#include "engine/content/BasicAssets.h"
#include "engine/content/Resources.h"
#include "engine/scene/FreshState.h"
#include "engine/text/Text.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Format.h"
#include "engine/values/HtmlColour.h"
#include "engine/values/Text.h"
#include "ui/root/MVUISettings.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/XmlUtil.h"
#include "ui/widgets/text/MVUIGradient.h"
#include "ui/widgets/text/TextEffects.h"

namespace {

using Engine::Colour;
using Xml2UPrefab::XmlUtil;
using FontInfo = MVUIFontStyleMgr::FontInfo;

constexpr int32_t kUnknownStyleSize = 20, kSmallestStyleSize = 10;

struct FontStyleState {
  // Empty until Init has run, which differs from a table without styles.
  std::optional<Engine::Dictionary<std::string, std::shared_ptr<const FontInfo>>> fontInfoDict;
};

auto& FontStyles() {
  return Engine::FreshState<FontStyleState>().fontInfoDict;
}

// One bad attribute must not cost the styles that follow it.
template <class T, class Reader>
T ReadOrDefault(Reader read, pugi::xml_node style, const char* key, T fallback) {
  try {
    // Only a FormatError is turned into the fallback; other exceptions pass through.
    return read(style, key, fallback);
  } catch (const Engine::FormatError& error) {
    LogMistake(Engine::Format("Font style \"{0}\": {1}", style.attribute("name").value(), error.Message()));
    return fallback;
  }
}

void ReadFontEffects(pugi::xml_node style, FontInfo& info) {
  info.outlineColor = ReadOrDefault(XmlUtil::ReadColor, style, "strokeColor", Colour());
  // A colour doubles as the switch: without the attribute, or with zero alpha, there is no
  // outline. The shadow below works alike.
  info.outline = info.outlineColor.a > 0;
  const auto stroke = static_cast<float>(XmlUtil::ReadInt(style, "strokeSize"));
  info.outlineOffset = {stroke, stroke};

  info.shadowColor = ReadOrDefault(XmlUtil::ReadColor, style, "shadowColor", Colour());
  info.shadow = info.shadowColor.a > 0;
  info.shadowOffset = ReadOrDefault(XmlUtil::ReadVector2, style, "shadowOffset", Engine::Vector2());

  const std::string customData = XmlUtil::ReadString(style, "customData", "");
  const std::vector<std::string_view> colours = Engine::Split(customData, ",");
  // Exactly two colours, parted by one comma, make a gradient: "ff0000,00ff00" does, a single
  // colour or three do not.
  info.gradient = colours.size() == 2;
  if (!info.gradient) return;
  info.gradientFromColor = MVUIFontStyleMgr::Str2Color(colours[0], info.fontColor);
  info.gradientToColor = MVUIFontStyleMgr::Str2Color(colours[1], info.fontColor);
}

FontInfo ReadFontInfo(pugi::xml_node style) {
  FontInfo info;
  info.name = XmlUtil::ReadString(style, "name", "");
  info.text = XmlUtil::ReadString(style, "text", "");
  info.fontSize = XmlUtil::ReadInt(style, "fontSize", 16);
  info.fontColor = ReadOrDefault(XmlUtil::ReadColor, style, "color", Colour(0, 0, 0));
  // The "alpha" attribute replaces whatever alpha the "color" attribute had, and is 1 when
  // missing.
  info.fontColor.a = info.opacity = ReadOrDefault(XmlUtil::ReadFloat, style, "alpha", 1.0f);
  info.underline = XmlUtil::ReadBool(style, "underline");
  const float gap = ReadOrDefault(XmlUtil::ReadFloat, style, "lineSpacing", 0.0f);
  // Turns a gap in font units into a factor of the line height: a gap of 4 at size 16 gives 1.25.
  // A size of 0 would divide by zero, so it keeps the default spacing.
  if (info.fontSize != 0) info.lineSpacing = gap / static_cast<float>(info.fontSize) + 1;

  const bool isBold = XmlUtil::ReadBool(style, "bold"), isItalic = XmlUtil::ReadBool(style, "italic");
  // Bold is bit 1 and italic bit 2, so both together give 3.
  info.fontStyle = static_cast<Engine::FontStyle>((isBold ? 1 : 0) | (isItalic ? 2 : 0));
  info.fontName = XmlUtil::ReadString(style, "fontName", "");
  if (info.fontName.empty()) info.fontName = MVUISettings::DefaultFontName;
  if (isBold) info.fontName += 'b';  // the bold face is a font of its own
  // Must come after the font colour is read, since the gradient falls back to it for an unreadable
  // colour.
  ReadFontEffects(style, info);
  return info;
}

void AddFontEffects(Engine::Node& node, const FontInfo& info) {
  using Widgets::FindOrAddEffect;
  if (info.gradient) FindOrAddEffect<MVUIGradient>(node).SetColorArray({info.gradientFromColor, info.gradientToColor});
  if (info.shadow) {
    auto& shadow = FindOrAddEffect<Engine::Shadow>(node);
    // The y offset changes its sign on the way from the style to the shadow; the outline's
    // distance is passed as it is.
    shadow.SetDistance({info.shadowOffset.x, -info.shadowOffset.y});
    shadow.SetEffectColour(info.shadowColor);
  }
  if (info.outline) {
    auto& outline = FindOrAddEffect<Engine::Outline>(node);
    outline.SetDistance(info.outlineOffset);
    outline.SetEffectColour(info.outlineColor);
  }
}

}  // namespace

void MVUIFontStyleMgr::Init() {
  // The table is set before anything can fail. After a failed load it stays empty, so GetFontInfo
  // finds nothing and doesn't try to load again.
  auto& styles = FontStyles().emplace();
  const auto* file = Engine::Resources::Load<Engine::TextAsset>("fonts/font");
  if (!file) return LogMistake("can not load 'font.xml'");
  pugi::xml_document document;
  if (const pugi::xml_parse_result result = document.load_string(file->Text().c_str()); !result) {
    return LogMistake(Engine::Format("LoadXml failed, err={0}", result.description()));
  }
  const pugi::xpath_node_set nodes = document.select_nodes("component/displayList/text");
  if (nodes.empty()) return LogMistake("SelectNodes failed, can not find text node");
  for (const pugi::xpath_node& node : nodes) {
    const auto info = std::make_shared<const FontInfo>(ReadFontInfo(node.node()));
    styles.Set(info->name, info);
  }
}

// Null for an unknown style. The shared pointer keeps a style alive for its holder even if Init
// replaces the table.
std::shared_ptr<const FontInfo> MVUIFontStyleMgr::GetFontInfo(std::string_view style) {
  if (!FontStyles()) Init();
  const auto* info = FontStyles()->Find(style);
  return info ? *info : nullptr;
}

// An unknown style still gives a usable text: default font, size 20, white, normal spacing. The
// style is returned, or null, so that the caller can use what is not applied here, such as
// `underline`.
std::shared_ptr<const FontInfo> MVUIFontStyleMgr::SetFontInfo(Engine::Text& text, std::string_view style) {
  std::shared_ptr<const FontInfo> info = GetFontInfo(style);
  const int32_t size = info ? info->fontSize : kUnknownStyleSize;
  text.SetFont(info ? MVUIManager::LoadFont(info->fontName) : MVUIManager::defaultFont());
  text.SetFontSize(size);
  text.SetColour(info ? info->fontColor : Colour::White);
  text.SetLineSpacing(info ? info->lineSpacing : 1);
  text.SetLargestSize(size);
  // Half the size, but not below 10: size 24 gives 12, size 16 gives 10.
  text.SetSmallestSize(std::max(size / 2, kSmallestStyleSize));
  text.SetStyle(info ? info->fontStyle : Engine::FontStyle::Normal);
  if (info) AddFontEffects(text.GetNode(), *info);
  return info;
}

// The leading "#" is optional, so "ff0000" and "#ff0000" read alike.
Colour MVUIFontStyleMgr::Str2Color(std::string_view text, const Colour& fallback) {
  return Engine::ReadHtmlColour((text.starts_with('#') ? "" : "#") + std::string(text)).value_or(fallback);
}

// Returns what lies between the first `start` and the next `end` behind it: "a[b]c" with "[" and
// "]" gives "b". If either is missing, the result is empty.
std::string MVUIFontStyleMgr::FindStr(std::string_view src, std::string_view start, std::string_view end) {
  const size_t opening = src.find(start);
  if (opening == src.npos) return {};
  // Cutting off the opening first lets `start` and `end` be the same string.
  src.remove_prefix(opening + start.size());
  const size_t closing = src.find(end);
  return closing == src.npos ? std::string() : std::string(src.substr(0, closing));
}
