/*
 * Makes the rich text's parser, its component and the data of its layout reachable for scripts.
 * Each Describe gives the type information of its class the fields, methods and computed
 * properties that scripts see. Settings of UIRichText go through setters, so that a change from a
 * script also updates the layout, while the results of parsing go back as several values or as
 * fresh copies. DescribeFightRichText is the entry point that registers the classes.
 */
#include <utility>

#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/values/Characters.h"
#include "fightgame/view/Describing.h"
#include "fightgame/view/richtext/UIRichText.h"
#include "fightgame/view/richtext/UIRichTextMgr.h"

namespace MavoGame {
namespace {

// The mask goes back first and the parameters second. Scripts receive the results by place, so
// this order is part of what they rely on.
void ReturnRichMatches(Engine::Call& call, UIRichTextParser::Matches matches) {
  call.Return(Engine::Array<int32_t>(std::move(matches.mask)));
  call.Return(std::move(matches.param));
}

// Finds the tags of a text: text, map = Parse(str), or text, mask, param = Parse(str, enableRichText). The text comes
// back with its tags, and with a line feed at the end. A signature cannot say this, because lists and dictionaries that
// are passed by reference are filled in place.
void ParseRichTextForScripts(void*, Engine::Call& call) {
  const auto str = call.Get<std::string>(0);
  // The presence of the second argument chooses the form, not its value: with false there are
  // still three results.
  if (call.Has(1)) {
    UIRichTextParser::Matches matches;
    call.Return(UIRichTextParser::Parse(str, matches, call.Get<bool>(1)));
    return ReturnRichMatches(call, std::move(matches));
  }
  ParsedRichText parsed;
  UIRichTextParser::Parse(str, true, parsed);
  call.Return(Engine::FromUnits(parsed.text));
  call.Return(UIRichTextParser::ItemsOf(parsed));
}

// mask, param = ParseSingle(str, rex, rtfType)
void ParseOneRichKindForScripts(void*, Engine::Call& call) {
  UIRichTextParser::Matches matches;
  UIRichTextParser::ParseSingle(call.Get<std::string>(0), call.Get<std::string>(1), call.Get<ERTF_Type>(2), matches);
  ReturnRichMatches(call, std::move(matches));
}

// Whether a character is one of []~!#,.?@【】！，。？ here. Scripts pass it as a string or as its code.
bool IsPunctuationText(std::string_view text) {
  // Just the first character of the string is looked at.
  size_t position = 0;
  return UIRichTextParser::IsPunctuation(Engine::ReadCharacter(text, position));
}

// Makes one property per entry of kRichTagForms by a fold over the indices: RTF_FORMAT_bold_start,
// for example, reads as the format of the opening bold tag. The index is a template argument,
// because the getter is one too and so can't capture it. A form added to the table gets its
// property without a change here.
template <size_t... Index>
void DescribeRichFormats(Engine::TypeInfo<UIRichTextParser>& type, std::index_sequence<Index...>) {
  (type.Property<[] { return std::string(kRichTagForms[Index].format); }>(kRichTagForms[Index].constant), ...);
}

// The setter for fields whose change needs nothing beyond UpdateLines, which also has the mesh
// built again. Fields that need limits, another parse or a new material have setters of their own
// in UIRichText.
template <auto Field>
void SetAndLayOut(UIRichText& text, TypeOfField<Field> value) {
  text.*Field = value;
  text.UpdateLines();
}

// A stored field under its own name, and the property through which scripts change it.
template <auto Field, auto Setter = &SetAndLayOut<Field>>
void DescribeRichSetting(Engine::TypeInfo<UIRichText>& type, std::string_view property) {
  // std::invoke lets the setter be a free function like SetAndLayOut or a member function like
  // SetText. The lambda captures nothing, so it can be a template argument itself.
  constexpr auto set = [](UIRichText& text, TypeOfField<Field> value) { std::invoke(Setter, text, std::move(value)); };
  DescribeMembers<Field>(type).template ExtensionProperty<&ReadField<Field>, set>(property);
}

}  // namespace

void RtfParsedItem::Describe(Engine::TypeInfo<RtfParsedItem>& type) {
  using T = RtfParsedItem;
  // The constructor takes its arguments in the order of the fields, and the value may be absent.
  DescribeMembers<&T::pos, &T::length, &T::type, &T::value>(type)
      .Constructor<int32_t, int32_t, ERTF_Type, std::optional<std::string>>();
}

void UIRichTextParser::Describe(Engine::TypeInfo<UIRichTextParser>& type) {
  using T = UIRichTextParser;
  DescribeRichFormats(type, std::make_index_sequence<std::size(kRichTagForms)>());
  DescribeMembers<&T::FIXED_MAX_IMG_ID, &T::FIXED_LEN_COLOR_BLOCK_MIN, &T::FIXED_LEN_COLOR_BLOCK,
                  &T::FIXED_LEN_COLOR_MORPH_BLOCK, &T::GetRtfParseValue, &T::ConvertChatStringToRichText, &T::GetLog>(
      type)
      .Raw("Parse", ParseRichTextForScripts, true)
      .Raw("ParseSingle", ParseOneRichKindForScripts, true)
      .Method<[](int32_t code) { return IsPunctuation(static_cast<char32_t>(code)); }>("IsPunctuation")
      .Method<&IsPunctuationText>("IsPunctuation");
}

void RichVertex::Describe(Engine::TypeInfo<RichVertex>& type) {
  DescribeMembers<&RichVertex::position, &RichVertex::uv0, &RichVertex::color>(type);
}

void CharData::Describe(Engine::TypeInfo<CharData>& type) {
  // Each read builds a new array from the four corners, and there is no setter, so a script can't
  // move the quad through it.
  DescribeMembers<&CharData::cType>(type).ExtensionProperty<[](CharData& quad) {
    return Engine::Array<RichVertex>(quad.vertices.begin(), quad.vertices.end());
  }>("vertices");
}

void AssetData::Describe(Engine::TypeInfo<AssetData>& type) {
  using T = AssetData;
  DescribeMembers<&T::emojiId, &T::x, &T::y, &T::width, &T::height>(type).Constructor<>();
}

void LinkData::Describe(Engine::TypeInfo<LinkData>& type) {
  // A link without an argument reads as an empty string, since the shared pointer may be null.
  DescribeMembers<&LinkData::rect>(type)
      .ExtensionProperty<[](LinkData& link) { return link.arg ? *link.arg : std::string(); }>("arg");
}

void LineData::Describe(Engine::TypeInfo<LineData>& type) {
  using T = LineData;
  DescribeMembers<&T::x, &T::y, &T::z, &T::width, &T::height, &T::charMaxHeight, &T::charMinY, &T::charMaxY,
                  &T::charDatas, &T::assetDatas, &T::linkDatas>(type);
}

void UIRichText::Describe(Engine::TypeInfo<UIRichText>& type) {
  using T = UIRichText;
  type.Base<Engine::Graphic>();
  // The first six have setters of their own: the text, the limit and the rich text switch need
  // another parse, the font another material, and the size a lower bound. The rest use
  // SetAndLayOut, since parsing doesn't depend on them. Scripts use the property names as they are
  // spelled here, so the odd ones have to stay.
  DescribeRichSetting<&T::m_Text, &T::SetText>(type, "text");
  DescribeRichSetting<&T::m_Font, &T::SetFont>(type, "font");
  DescribeRichSetting<&T::m_FontSize, &T::SetFontSize>(type, "fontSize");
  DescribeRichSetting<&T::m_MaxChars, &T::SetMaxChars>(type, "maxChars");
  DescribeRichSetting<&T::m_EnableRichText, &T::SetEnableRichText>(type, "enableRichText");
  DescribeRichSetting<&T::m_OutLineColor, &T::SetOutLineColor>(type, "outLineColor");
  DescribeRichSetting<&T::m_TColor>(type, "m_color");
  DescribeRichSetting<&T::m_LineHeght>(type, "lineHeght");
  DescribeRichSetting<&T::m_LineSpacing>(type, "lineSpacing");
  DescribeRichSetting<&T::m_OffCharX>(type, "offCharX");
  DescribeRichSetting<&T::m_IsCustomWidthToNewLine>(type, "isCustomWidthToNewLine");
  DescribeRichSetting<&T::m_CustomWidthToNewLine>(type, "customWidthToNewLine");
  DescribeRichSetting<&T::m_IsNeedOutLine>(type, "isNeedOutLine");
  DescribeRichSetting<&T::m_IsAutoAdaptiveWidthHeight>(type, "isAutoAdaptiveWidthHeight");
  DescribeRichSetting<&T::m_HorizontalOverflow>(type, "horizontalOverflow");
  DescribeRichSetting<&T::m_VerticalOverflow>(type, "verticalOverflow");
  DescribeRichSetting<&T::m_Alignment>(type, "alignment");
  DescribeState<&T::onLinkClick, &T::m_richReses, &T::m_IsFontTextureDirty, &T::m_IsPopulateMeshDone, &T::m_IsDrag>(
      type);
  // Each preferred size has two names with the same getter. m_Lines, m_ParsedText and m_ParsedDict
  // are made anew on each read, so a change to what a script got doesn't reach the text, and a
  // read inside a loop costs a copy each time.
  DescribeMembers<&T::ParseText, &T::UpdateLines, &T::FontTextureRebuilt, &T::UpdateAssetGo, &T::ClearAssetGoEx,
                  &T::ClearAssetGo, &T::PreLoadAsset>(type)
      .Property<&T::PreferredWidth>("preferredWidth")
      .Property<&T::PreferredHeight>("preferredHeight")
      .Property<&T::PreferredWidth>("m_PreferredWidth")
      .Property<&T::PreferredHeight>("m_PreferredHeight")
      .ExtensionProperty<[](T& text) { return std::vector(text.Lines().begin(), text.Lines().end()); }>("m_Lines")
      .ExtensionProperty<[](T& text) { return Engine::FromUnits(text.m_parsed.text); }>("m_ParsedText")
      .ExtensionProperty<[](T& text) { return UIRichTextParser::ItemsOf(text.m_parsed); }>("m_ParsedDict");
}

void UIRichTextRes::Describe(Engine::TypeInfo<UIRichTextRes>& type) {
  using T = UIRichTextRes;
  DescribeState<&T::m_destroyTime>(type);
  DescribeMembers<&T::m_id, &T::SetInUse, &T::SetReadyToDestroy, &T::NeedDestroy>(type);
}

void UIRichTextMgr::Describe(Engine::TypeInfo<UIRichTextMgr>& type) {
  using T = UIRichTextMgr;
  // The two string constants go through lambdas that return a std::string, while the other members
  // are described directly.
  DescribeMembers<&T::RICH_TEXT_ICON_ID_START, &T::RICH_TEXT_EMOJI_WIDTH, &T::RICH_TEXT_EMOJI_HEIGHT,
                  &T::RICH_TEXT_RES_ITEM_CACHE_TIME, &T::m_isRuntime, &T::m_richtextPoolTrans, &T::m_nextCheckCacheTime,
                  &T::Init, &T::Update, &T::CheckAllCacheImgsToDestroy, &T::Destroy, &T::GetEmojiResId,
                  &T::FetchRichImgResDetail, &T::CreateRichImgTrans, &T::DestroyRichImgTrans, &T::ClearAllRichTextImgs,
                  &T::GetLocalEmojiSprite, &T::GetLocalEmojiTexture, &T::CopyFiles>(type)
      .Property<[] { return std::string(RICH_TEXT_RES_POOL_NODE); }>("RICH_TEXT_RES_POOL_NODE")
      .Property<[] { return std::string(RICH_TEXT_LOCAL_EMOJI_PATH_FORMAT); }>("RICH_TEXT_LOCAL_EMOJI_PATH_FORMAT");
}

void DescribeFightRichText(Engine::ClassRegistry& registry) {
  RegisterAll<UIRichTextParser, RtfParsedItem, UIRichText, UIRichTextRes, UIRichTextMgr>(registry);
}

}  // namespace MavoGame
