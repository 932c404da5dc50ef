/*
 * Describes the text widgets to the engine's type information and enters them in its class
 * registry. Each Describe names the base class where one is given, then the fields, properties and
 * methods to be reached through that information. DescribeWidgetTexts then adds the classes one
 * after another and registers the asset kind for emoji. A new widget needs both its own Describe
 * and a line in DescribeWidgetTexts.
 */
#include "ui/widgets/module.h"

#include "engine/content/AssetKinds.h"
#include "engine/kit/KitSymbol.h"
#include "engine/values/Fields.h"
#include "ui/widgets/text/AtlasIndexAsset.h"
#include "ui/widgets/text/EmojiInputField.h"
#include "ui/widgets/text/EmojiVO.h"
#include "ui/widgets/text/MVDynDoc.h"
#include "ui/widgets/text/MVTypewriterEffect.h"
#include "ui/widgets/text/MVUIFontStyleMgr.h"
#include "ui/widgets/text/MVUIGradient.h"
#include "ui/widgets/text/MVUIImgText.h"
#include "ui/widgets/text/MVUIInputField.h"
#include "ui/widgets/text/MVUITextExtension.h"
#include "ui/widgets/text/MVUITextTexture.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

// Only the base is named, so the class's own members stay out of the description.
void AtlasIndexAsset::Describe(TypeInfo<AtlasIndexAsset>& type) {
  type.Base<Asset>();
}

void MVUITextTexture::Describe(TypeInfo<MVUITextTexture>& type) {
  type.Base<Image>();
}

void MVUIImgText::Describe(TypeInfo<MVUIImgText>& type) {
  using T = MVUIImgText;
  type.Base<Text>().Property<&T::RawText>("RawText");
  // DescribeFields takes member pointers alone, while Property and Field are also given a name as
  // a string. RawText is described as a property and these as plain fields.
  DescribeFields<&T::fontName, &T::renderImage, &T::imgAsset, &T::EnableEmoji, &T::EnableUnderLine, &T::Ellipsis,
                 &T::FullUnderLine, &T::AutoShrink, &T::MinTextValidSize, &T::UseUnitWord>(type);
}

void MVUIGradient::Describe(TypeInfo<MVUIGradient>& type) {
  // Each value is described twice, as the stored field and as a pair of accessors. Renaming a
  // member stops the build here, but the quoted name has to be changed by hand.
  type.Base<MeshEffect>()
      .Field<&MVUIGradient::m_GradientDir>("m_GradientDir")
      .Accessors<&MVUIGradient::GradientDir, &MVUIGradient::SetGradientDir>()
      .Field<&MVUIGradient::m_ColorArray>("m_ColorArray")
      .Accessors<&MVUIGradient::ColorArray, &MVUIGradient::SetColorArray>();
}

void UGUIGradient::Describe(TypeInfo<UGUIGradient>& type) {
  type.Base<MeshEffect>();
  DescribeFields<&UGUIGradient::topColor, &UGUIGradient::bottomColor>(type);
}

void MVTypewriterEffect::Describe(TypeInfo<MVTypewriterEffect>& type) {
  using T = MVTypewriterEffect;
  DescribeFields<&T::charsPerSecond, &T::fadeInTime, &T::delayOnPeriod, &T::delayOnNewLine, &T::keepFullDimensions>(
      type);
  // The callback is described with State, apart from the fields above that hold the settings.
  type.State<&T::onFinished>("onFinished")
      .Property<&T::isActive>("isActive")
      .Method<&T::ResetToBeginning>("ResetToBeginning")
      .Method<&T::Finish>("Finish");
}

void MVUITextExtension::Describe(TypeInfo<MVUITextExtension>& type) {
  type.Base<Component>();
}

void MVDynDoc::Describe(TypeInfo<MVDynDoc>& type) {
  DescribeFields<&MVDynDoc::m_doc, &MVDynDoc::m_id, &MVDynDoc::m_label, &MVDynDoc::hasStatus>(type);
}

void MVDynDocEditor::Describe(TypeInfo<MVDynDocEditor>& type) {
  DescribeFields<&MVDynDocEditor::m_doc, &MVDynDocEditor::m_id>(type);
}

void MVUIInputField::Describe(TypeInfo<MVUIInputField>& type) {
  type.Base<InputField>();
  DescribeFields<&MVUIInputField::selectAllTextUponFocus>(type);
}

void EmojiInputField::Describe(Engine::TypeInfo<EmojiInputField>& type) {
  type.Base<Engine::InputField>().Field<&EmojiInputField::MaxLine>("MaxLine");
}

void MVUIInputMaxLine::Describe(TypeInfo<MVUIInputMaxLine>& type) {
  DescribeFields<&MVUIInputMaxLine::MaxLine>(type);
}

void MVUIFontStyleMgr::Describe(TypeInfo<MVUIFontStyleMgr>& type) {
  type.Base<Component>();
}

void MVUIFontLoader::Describe(TypeInfo<MVUIFontLoader>& type) {
  type.Base<Component>();
}

void UISpriteDefine::Describe(TypeInfo<UISpriteDefine>& type) {
  type.Base<Component>();
}

void EmojiVO::Describe(Engine::TypeInfo<EmojiVO>& type) {
  // The captureless lambda only reads, so the symbol has no setter here.
  type.Property<[](const EmojiVO& emoji) { return emoji.symbol; }>("symbol");
}

void DescribeWidgetTexts(Engine::ClassRegistry& registry) {
  registry.Add<AtlasIndexAsset>();
  registry.Add<MVUITextTexture>();
  registry.Add<MVUIImgText>();
  // The enum is a type of its own in the registry, beside the gradient class in which it is
  // nested.
  registry.Add<MVUIGradient::EGradientDir>();
  registry.Add<MVUIGradient>();
  registry.Add<UGUIGradient>();
  registry.Add<MVTypewriterEffect>();
  registry.Add<MVUITextExtension>();
  registry.Add<MVDynDoc>();
  registry.Add<MVDynDocEditor>();
  registry.Add<MVUIInputField>();
  registry.Add<EmojiInputField>();
  registry.Add<MVUIInputMaxLine>();
  registry.Add<MVUIFontStyleMgr>();
  registry.Add<MVUIFontLoader>();
  registry.Add<UISpriteDefine>();
  // Ties the asset class to the kind "emoji" and to the function that loads it.
  Engine::AssetKinds::Add({&Engine::ClassOf<AtlasIndexAsset>, "emoji", AtlasIndexAsset::Load});
}
