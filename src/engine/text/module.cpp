/*
 * Makes the fonts, the text component and the input rules known to the engine's type system. Each
 * Describe fills the TypeInfo of its class with a base, fields, accessors or methods. DescribeText
 * then adds these classes and the types that go with them to a registry, and tells AssetKinds
 * which file extensions lead to which font class.
 */
#include "engine/text/module.h"

#include "engine/content/AssetKinds.h"
#include "engine/motion/Tween.h"
#include "engine/text/ConstantFont.h"
#include "engine/text/InputRules.h"
#include "engine/text/Text.h"
#include "engine/text/TrueTypeFont.h"
#include "engine/values/Fields.h"

namespace Engine {

void Glyph::Describe(TypeInfo<Glyph>& type) {
  DescribeFields<&Glyph::minX, &Glyph::maxX, &Glyph::minY, &Glyph::maxY, &Glyph::advance, &Glyph::bottomLeft,
                 &Glyph::bottomRight, &Glyph::topRight, &Glyph::topLeft>(type);
}
void Font::Describe(TypeInfo<Font>& type) {
  type.Base<Asset>().Method<&Font::LineHeight>("LineHeight").Method<&Font::Default>("Default");
}
void ConstantFont::Describe(TypeInfo<ConstantFont>& type) {
  // Adds nothing to Font, so LineHeight and Default are described once, in the base.
  type.Base<Font>();
}
void TrueTypeFont::Describe(TypeInfo<TrueTypeFont>& type) {
  type.Base<Font>();
}

void InputRules::Describe(TypeInfo<InputRules>& type) {
  type.Constructor<>();
  DescribeFields<&InputRules::kind, &InputRules::validation, &InputRules::keyboard>(type);
}

void Text::Describe(TypeInfo<Text>& type) {
  // Accessors takes no name and goes with the Field just before it, so the two must stay together:
  // "text" belongs to m_text, GetText and SetText. The string need not match the member, as
  // "fontSize" for m_size shows.
  type.Base<Graphic>()
      .Field<&Text::m_text>("text")
      .Accessors<&Text::GetText, &Text::SetText>()
      .Field<&Text::m_font>("font")
      .Accessors<&Text::GetFont, &Text::SetFont>()
      .Field<&Text::m_size>("fontSize")
      .Accessors<&Text::FontSize, &Text::SetFontSize>()
      .Field<&Text::m_style>("style")
      .Accessors<&Text::Style, &Text::SetStyle>()
      .Field<&Text::m_lineSpacing>("lineSpacing")
      .Accessors<&Text::LineSpacing, &Text::SetLineSpacing>()
      .Field<&Text::m_anchor>("anchor")
      .Accessors<&Text::Anchor, &Text::SetAnchor>();
  type.Field<&Text::m_horizontal>("horizontalOverflow")
      .Accessors<&Text::Horizontal, &Text::SetHorizontal>()
      .Field<&Text::m_vertical>("verticalOverflow")
      .Accessors<&Text::Vertical, &Text::SetVertical>()
      .Field<&Text::m_hasMarkup>("hasMarkup")
      .Accessors<&Text::HasMarkup, &Text::SetHasMarkup>()
      .Field<&Text::m_hasBestFit>("hasBestFit")
      .Accessors<&Text::HasBestFit, &Text::SetHasBestFit>()
      .Field<&Text::m_smallestSize>("smallestSize")
      .Accessors<&Text::SmallestSize, &Text::SetSmallestSize>()
      .Field<&Text::m_largestSize>("largestSize")
      .Accessors<&Text::LargestSize, &Text::SetLargestSize>();
  // Unlike the fields above, these two name a single function and no data member.
  type.Property<&Text::PreferredWidth>("preferredWidth")
      .Property<&Text::PreferredHeight>("preferredHeight")
      .Method<&Text::WriteOut>("WriteOut");
}

void DescribeText(ClassRegistry& registry) {
  registry.Add<Glyph>();
  registry.Add<FontStyle>();
  registry.Add<Font>();
  registry.Add<ConstantFont>();
  registry.Add<TrueTypeFont>();
  registry.Add<TextAnchor>();
  registry.Add<HorizontalOverflow>();
  registry.Add<VerticalOverflow>();
  registry.Add<Text>();
  registry.Add<InputLines>();
  registry.Add<InputKind>();
  registry.Add<InputValidation>();
  registry.Add<InputKeyboard>();
  registry.Add<InputContent>();
  registry.Add<InputRules>();
  // Extensions are separated by spaces, so the second entry covers three. ClassOf is handed over
  // as a function and not called here.
  AssetKinds::Add({&ClassOf<ConstantFont>, "font", ConstantFont::Load});
  AssetKinds::Add({&ClassOf<TrueTypeFont>, "ttf otf ttc", TrueTypeFont::Load});
}

}  // namespace Engine
