#include "engine/text/module.h"

#include "engine/text/ConstantFont.h"
#include "engine/text/TextSettings.h"
#include "engine/text/TrueTypeFont.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void Glyph::Describe(TypeInfo<Glyph>& type) {
  type.Field<&Glyph::minX>("minX")
      .Field<&Glyph::maxX>("maxX")
      .Field<&Glyph::minY>("minY")
      .Field<&Glyph::maxY>("maxY")
      .Field<&Glyph::advance>("advance")
      .Field<&Glyph::bottomLeft>("bottomLeft")
      .Field<&Glyph::bottomRight>("bottomRight")
      .Field<&Glyph::topRight>("topRight")
      .Field<&Glyph::topLeft>("topLeft");
}
void Font::Describe(TypeInfo<Font>& type) {
  type.Base<Asset>().Method<&Font::LineHeight>("LineHeight").Method<&Font::Default>("Default");
}
void ConstantFont::Describe(TypeInfo<ConstantFont>& type) {
  type.Base<Font>();
}
void TrueTypeFont::Describe(TypeInfo<TrueTypeFont>& type) {
  type.Base<Font>();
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
  AssetKinds::Add({&ClassOf<ConstantFont>, "font", ConstantFont::Load});
  AssetKinds::Add({&ClassOf<TrueTypeFont>, "ttf otf ttc", TrueTypeFont::Load});
}

}  // namespace Engine
