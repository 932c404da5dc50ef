#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/kit/KitSymbol.h"
#include "engine/scene/Ref.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/text/EmojiVO.h"

// Finds the emoji that players type, for the labels of the older kit and for the chat's scripts.
//
// A sprite of "Atlas/EmojiAtlas" is named after its emoji's code point, "1f600"; "default_emoji" stands for all others.
// Labels ask for one position after the other, so the matches of the last text are kept. Positions count 16-bit units.
class DefaultEmojiProvider final : public Engine::KitEmojiSource {
 public:
  using Emojis = Engine::Dictionary<std::string, std::shared_ptr<EmojiVO>>;
  static constexpr int32_t kToTheEnd = INT32_MAX;

  static void Describe(Engine::TypeInfo<DefaultEmojiProvider>& type);
  static const std::shared_ptr<DefaultEmojiProvider>& instance();
  // Makes it the source of all kit labels. The atlas is loaded when the first of them asks.
  static void ServeLabels();

  Engine::Texture* MainTexture() override;
  // The symbol that begins at this unit of the text, or nil. `length` only has to be above 0.
  std::shared_ptr<Engine::KitSymbol> MatchEmoji(const std::string& text, int32_t offset, int32_t length) override;
  // Whether the atlas has any, whatever the text is.
  bool HasEmojis(std::string_view /*text*/) const { return !mEmojisDict.IsEmpty(); }
  Emojis& GetEmojisDict() { return mEmojisDict; }
  // Finds the emoji of a text, except those that end with a keycap.
  void CheckEmojiMatches(const std::string& text);
  int32_t GetMatchIndexEmojiLength(int32_t index) const;  // of the emoji around that unit of the last text, or 0
  // Emoji that the atlas lacks become a grinning face. Joiners, keycaps and variation selectors are dropped.
  std::string ConvertNotExistEmoji2Default(const std::string& text);

  // Between two units, both included.
  static bool StringContainsEmoji(std::string_view text, int32_t start, int32_t end = kToTheEnd);
  static std::string FilterEmoji(std::string_view text);
  // "1F600 41". With `preserve` "ascii" or "latin1" those characters stay themselves. `pad` has no effect.
  static std::string ConvertCharStr2Unicode(std::string_view text, std::string_view preserve, bool pad);

 private:
  void LoadEmojis();
  void MatchUnlessCached(const std::string& text);

  Engine::Ref<Engine::SpriteAtlas> mAtlas;
  Emojis mEmojisDict;  // by sprite name
  std::shared_ptr<EmojiVO> defaultEmoji;
  std::string mLastMatchText;
  std::map<int32_t, std::shared_ptr<EmojiVO>> mEmojiMatchCache;  // of mLastMatchText, by first unit
};
