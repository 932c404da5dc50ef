#include "ui/legacy/text/DefaultEmojiProvider.h"

#include <algorithm>

#include "engine/content/Resources.h"
#include "engine/render/Sprite.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Characters.h"
#include "engine/values/Format.h"

using Engine::KitSymbol;

namespace {

constexpr char16_t kJoiner = 0x200D, kKeycap = 0x20E3, kAsText = 0xFE0E, kAsPicture = 0xFE0F;

// Both ends are included. An entry with one value covers just that unit, since `last` defaults to
// `first`.
struct UnitRange {
  char16_t first, last = first;
};

// The emoji of one unit.
constexpr UnitRange kSingleEmoji[] = {
    {0x00A9},         {0x00AE},         {0x203C},         {0x2049},         {0x2122},         {0x2139},
    {0x2194, 0x2199}, {0x21A9, 0x21AA}, {0x231A, 0x231B}, {0x2328},         {0x23CF},         {0x23E9, 0x23F3},
    {0x23F8, 0x23FA}, {0x25AA, 0x25AB}, {0x25B6},         {0x25C0},         {0x25FB, 0x25FE}, {0x2600, 0x2604},
    {0x260E},         {0x2611},         {0x2614, 0x2615}, {0x2618},         {0x261D},         {0x2620},
    {0x2622, 0x2623}, {0x2626},         {0x262A},         {0x262E, 0x262F}, {0x2638, 0x263A}, {0x2648, 0x2653},
    {0x2660},         {0x2663},         {0x2665, 0x2666}, {0x2668},         {0x267B},         {0x267F},
    {0x2692, 0x2694}, {0x2696, 0x2697}, {0x2699},         {0x269B, 0x269C}, {0x26A0, 0x26A1}, {0x26AA, 0x26AB},
    {0x26B0, 0x26B1}, {0x26BD, 0x26BE}, {0x26C4, 0x26C5}, {0x26C8},         {0x26CE, 0x26CF}, {0x26D1},
    {0x26D3, 0x26D4}, {0x26E9, 0x26EA}, {0x26F0, 0x26F5}, {0x26F7, 0x26FA}, {0x26FD},         {0x2702},
    {0x2705},         {0x2708, 0x270D}, {0x270F},         {0x2712},         {0x2714},         {0x2716},
    {0x271D},         {0x2721},         {0x2728},         {0x2733, 0x2734}, {0x2744},         {0x2747},
    {0x274C},         {0x274E},         {0x2753, 0x2755}, {0x2757},         {0x2763, 0x2764}, {0x2795, 0x2797},
    {0x27A1},         {0x27B0},         {0x27BF},         {0x2934, 0x2935}, {0x2B05, 0x2B07}, {0x2B1B, 0x2B1C},
    {0x2B50},         {0x2B55},         {0x3030},         {0x303D},         {0x3297},         {0x3299}};

// A high surrogate that ends the text has no partner and counts as a character of one unit.
bool BeginsPair(std::u16string_view units) {
  return units.size() > 1 && units[0] >= 0xD800 && units[0] <= 0xDBFF;
}

// Needs at least one unit. D83D DE00 gives 0x3D * 0x400 + 0x200 + 0x10000 = 0x1F600.
char32_t FirstCodePoint(std::u16string_view units) {
  return BeginsPair(units) ? (units[0] - 0xD800) * 0x400 + (units[1] - 0xDC00) + 0x10000 : units[0];
}

// The keycap test needs the unit after the character. StringContainsEmoji passes the rest of its
// range and so finds a digit with a keycap; callers that pass a single character don't.
bool BeginsEmoji(std::u16string_view units) {
  const char32_t code = FirstCodePoint(units);
  if (BeginsPair(units)) return code >= 0x1D000 && code <= 0x1F9FF;
  if (units.size() > 1 && units[1] == kKeycap) return true;
  return std::ranges::any_of(kSingleEmoji,
                             [code](UnitRange range) { return code >= range.first && code <= range.last; });
}

// The result points into `units`, which must outlive it. An index beyond the end makes substr
// throw.
std::u16string_view CharacterAtUnit(std::u16string_view units, size_t index) {
  return units.substr(index, BeginsPair(units.substr(index)) ? 2 : 1);
}

std::string WithoutAttached(std::u16string units) {
  std::erase_if(units, [](char16_t u) { return u == kJoiner || u == kKeycap || u == kAsText || u == kAsPicture; });
  return Engine::FromUnits(units);
}

std::shared_ptr<EmojiVO> NewEmoji(const std::string& sequence, const std::string& spriteName) {
  return std::make_shared<EmojiVO>(std::make_shared<KitSymbol>(KitSymbol{sequence, spriteName}));
}

// Asks for the instance on each call instead of holding it, which puts off loading the atlas until
// a label needs it.
struct LazyEmojiSource final : Engine::KitEmojiSource {
  Engine::Texture* MainTexture() override { return DefaultEmojiProvider::instance()->MainTexture(); }
  std::shared_ptr<KitSymbol> MatchEmoji(const std::string& text, int32_t offset, int32_t length) override {
    return DefaultEmojiProvider::instance()->MatchEmoji(text, offset, length);
  }
};

struct EmojiProviderState {
  std::shared_ptr<DefaultEmojiProvider> mInstance;
  LazyEmojiSource ofLabels;
};

}  // namespace

// The provider is stored even when the atlas can't be loaded; later calls then return it without
// another try. The change handler captures nothing and looks the instance up when it runs.
const std::shared_ptr<DefaultEmojiProvider>& DefaultEmojiProvider::instance() {
  std::shared_ptr<DefaultEmojiProvider>& provider = Engine::FreshState<EmojiProviderState>().mInstance;
  if (provider) return provider;
  provider = std::make_shared<DefaultEmojiProvider>();
  provider->mAtlas = Engine::Resources::Load<Engine::SpriteAtlas>("Atlas/EmojiAtlas");
  provider->LoadEmojis();
  if (provider->mAtlas) provider->mAtlas->Changed().Add([] { instance()->LoadEmojis(); });
  return provider;
}

void DefaultEmojiProvider::ServeLabels() {
  KitEmojiSource::current = &Engine::FreshState<EmojiProviderState>().ofLabels;
}

void DefaultEmojiProvider::LoadEmojis() {
  // An atlas without sprites leaves the earlier dictionary and matches in place.
  if (!mAtlas || mAtlas->Count() == 0) return;
  mEmojisDict.Clear();
  for (const Engine::Sprite* sprite : mAtlas->Sprites()) {
    if (sprite) mEmojisDict.Set(sprite->Name(), NewEmoji(sprite->Name(), sprite->Name()));
  }
  const auto* standIn = mEmojisDict.Find("default_emoji");
  defaultEmoji = standIn ? *standIn : nullptr;
  // The kept matches still hold symbols of the old dictionary, so the last text is scanned again.
  // The argument is the very member that CheckEmojiMatches assigns to, which a string tolerates.
  CheckEmojiMatches(mLastMatchText);
}

Engine::Texture* DefaultEmojiProvider::MainTexture() {
  const Engine::Sprite* first = mAtlas && mAtlas->Count() > 0 ? mAtlas->Sprites().front().Get() : nullptr;
  return first ? first->GetTexture() : nullptr;
}

void DefaultEmojiProvider::CheckEmojiMatches(const std::string& text) {
  mLastMatchText = text;
  mEmojiMatchCache.clear();
  const std::u16string units = Engine::ToUnits(text);
  // Steps by single units, so the second half of a pair is visited too; it isn't in the table and
  // matches nothing. In "a" followed by U+1F600 the match is stored at 1, and unit 2 adds none.
  for (int32_t index = 0; index < std::ssize(units); ++index) {
    const std::u16string_view character = CharacterAtUnit(units, index);
    if (!BeginsEmoji(character)) continue;
    const auto* known = mEmojisDict.Find(Engine::FormatNumber(static_cast<int32_t>(FirstCodePoint(character)), "x"));
    // A symbol from the dictionary starts with its sprite name as sequence. It gets the real
    // characters here because GetMatchIndexEmojiLength counts them: "1f600" would be 5 units, the
    // emoji is 2.
    if (known && *known && (*known)->symbol) {
      (*known)->symbol->sequence = Engine::FromUnits(character);
      mEmojiMatchCache[index] = *known;
    } else if (defaultEmoji) {
      mEmojiMatchCache[index] = NewEmoji(Engine::FromUnits(character), defaultEmoji->symbol->spriteName);
    }
  }
}

void DefaultEmojiProvider::MatchUnlessCached(const std::string& text) {
  if (text != mLastMatchText) CheckEmojiMatches(text);
}

std::shared_ptr<KitSymbol> DefaultEmojiProvider::MatchEmoji(const std::string& text, int32_t offset, int32_t length) {
  MatchUnlessCached(text);
  const auto match = mEmojiMatchCache.find(offset);
  if (length < 1 || match == mEmojiMatchCache.end()) return nullptr;
  // A cached match still yields null if its symbol isn't valid for the atlas.
  return match->second->symbol->IsValid(mAtlas) ? match->second->symbol : nullptr;
}

// If the last text was "a" and U+1F600, indices 1 and 2 give 2, and index 0 gives 0.
int32_t DefaultEmojiProvider::GetMatchIndexEmojiLength(int32_t index) const {
  for (const auto& [offset, emoji] : mEmojiMatchCache) {
    const int32_t length = Engine::UnitCount(emoji->symbol->sequence);
    if (index >= offset && index < offset + length) return length;
  }
  return 0;
}

std::string DefaultEmojiProvider::ConvertNotExistEmoji2Default(const std::string& text) {
  MatchUnlessCached(text);
  std::u16string units = Engine::ToUnits(text);
  for (auto match = mEmojiMatchCache.rbegin(); defaultEmoji && match != mEmojiMatchCache.rend(); ++match) {
    if (match->second->symbol->spriteName != defaultEmoji->symbol->spriteName) continue;
    units.replace(match->first, CharacterAtUnit(units, match->first).size(), u"\U0001F600");
  }
  return WithoutAttached(std::move(units));
}

bool DefaultEmojiProvider::StringContainsEmoji(std::string_view text, int32_t start, int32_t end) {
  const std::u16string units = Engine::ToUnits(text);
  const int32_t last = static_cast<int32_t>(units.size()) - 1;
  start = std::max(start, 0);
  if (start > last) return false;
  // `end` is limited to the last unit before 1 is added, so kToTheEnd can't overflow: with 5 units
  // and start 1 it becomes 4, and 4 units are searched. An `end` before `start` still searches one
  // unit.
  std::u16string_view rest = std::u16string_view(units).substr(start, std::clamp(end, start, last) - start + 1);
  while (!rest.empty() && !BeginsEmoji(rest)) rest.remove_prefix(1);
  return !rest.empty();
}

std::string DefaultEmojiProvider::FilterEmoji(std::string_view text) {
  const std::u16string units = Engine::ToUnits(text);
  std::u16string kept;
  for (size_t index = 0; index < units.size();) {
    const std::u16string_view character = CharacterAtUnit(units, index);
    // Of a digit with a keycap the digit is kept, and WithoutAttached drops the keycap.
    if (!BeginsEmoji(character)) kept += character;
    index += character.size();
  }
  return WithoutAttached(std::move(kept));
}

std::string DefaultEmojiProvider::ConvertCharStr2Unicode(std::string_view text, std::string_view preserve, bool) {
  // Any other `preserve` gives 0, so every character is written as hex.
  const char32_t preservedBelow = preserve == "ascii" ? 128 : preserve == "latin1" ? 256 : 0;
  std::string codes;
  for (size_t position = 0; position < text.size();) {
    if (position > 0) codes += ' ';
    // Moves `position` past the character it reads; the loop has no other step.
    const char32_t character = Engine::ReadCharacter(text, position);
    if (character < preservedBelow) {
      Engine::AppendCharacter(codes, character);
    } else {
      codes += Engine::FormatNumber(static_cast<int32_t>(character), "X");
    }
  }
  return codes;
}
