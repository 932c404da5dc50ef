/*
 * Describes two classes under string names and adds them to a class registry. DescribeLegacyText
 * does the adding, while each class's Describe holds the table of what it offers.
 */
#include "ui/legacy/module.h"

#include "engine/render/Texture.h"
#include "engine/values/Fields.h"
#include "ui/legacy/text/DefaultEmojiProvider.h"
#include "ui/legacy/text/MyFontAnimation.h"

using Engine::TypeInfo;

void DefaultEmojiProvider::Describe(TypeInfo<DefaultEmojiProvider>& type) {
  using P = DefaultEmojiProvider;
  // Both properties ask for the instance at each read, so no pointer to it is kept here.
  // IsNullOrEmpty appears three times under one name, for a list, an Emojis value and a text; the
  // parameter type tells them apart.
  type.Property<[] { return P::instance(); }>("instance")
      .Property<[] { return P::instance()->MainTexture(); }>("mainTexture")
      .Method<&P::HasEmojis>("HasEmojis")
      .Method<&P::MatchEmoji>("MatchEmoji")
      .Method<&P::ConvertNotExistEmoji2Default>("ConvertNotExistEmoji2Default")
      .Method<&P::GetEmojisDict>("GetEmojisDict")
      .Method<&P::GetMatchIndexEmojiLength>("GetMatchIndexEmojiLength")
      .Method<&P::CheckEmojiMatches>("CheckEmojiMatches")
      .Method<&P::StringContainsEmoji>("StringContainsEmoji")
      .Defaults(P::kToTheEnd)
      .Method<&P::FilterEmoji>("FilterEmoji")
      .Method<&P::ConvertCharStr2Unicode>("ConvertCharStr2Unicode")
      .Method<[](const std::vector<Engine::Value>& list) { return list.empty(); }>("IsNullOrEmpty")
      .Method<[](const P::Emojis& emojis) { return emojis.IsEmpty(); }>("IsNullOrEmpty")
      .Method<[](std::string_view text) { return text.empty(); }>("IsNullOrEmpty");
}

void MyFontAnimation::Describe(TypeInfo<MyFontAnimation>& type) {
  using A = MyFontAnimation;
  // A new field has to be added to this list to be described. The callback is not in it but goes
  // through State below.
  Engine::DescribeFields<&A::m_label, &A::m_from_font, &A::m_to_font, &A::m_font_duration, &A::m_text_list,
                         &A::m_text_duration>(type);
  type.Base<Engine::Component>()
      .State<&A::animationOver>("animationOver")
      .Method<&A::Init>("Init")
      .Method<&A::Play>("Play");
}

void DescribeLegacyText(Engine::ClassRegistry& registry) {
  registry.Add<DefaultEmojiProvider>();
  registry.Add<MyFontAnimation>();
}
