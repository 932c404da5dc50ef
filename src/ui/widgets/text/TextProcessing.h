#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Vectors.h"

class AtlasIndexAsset;
struct ImageFrame;

// From the text that somebody wrote to the one that is laid out: an emoji becomes a <quad> tag, and the <u> tags become
// runs. Without markup an emoji becomes characters that nobody types, as many as it had. All positions count 16-bit
// units of the processed text, in which the colour tags still stand.

// One emoji.
struct TextImgInfo {
  std::shared_ptr<const ImageFrame> frame;
  int32_t index = 0, len = 0;  // of what stands for it
  // Known once the text's mesh is built. Top left, top right, bottom right, bottom left.
  std::array<Engine::Vector3, 4> pos{};
  std::array<Engine::Vector2, 4> uv{};
  bool display = false;

  std::string ToString() const;
};

// An underlined run of one colour, up to but not including `endIdx`.
struct UnderLineInfo {
  int32_t startIdx = 0, endIdx = 0;
  Engine::Colour color{};

  bool operator==(const UnderLineInfo&) const = default;
};

// A plain unit or a whole emoji: where it stands in the raw and in the processed text.
struct ImgTextUnit {
  int32_t textIndex = 0, renderIndex = 0, textLen = 0, renderLen = 0;

  bool operator==(const ImgTextUnit&) const = default;
};

namespace Widgets {

inline constexpr float kEmojiScale = 0.9f;  // of the font size

enum class Underlines : uint8_t { None, Tagged, WholeText };

struct TextOptions {
  AtlasIndexAsset* emoji = nullptr;  // without an index emoji stay characters
  int32_t fontSize = 14;
  Underlines underlines = Underlines::Tagged;
  Engine::Colour colour{1, 1, 1, 1};  // of what is underlined outside of colour tags
  bool hasMarkup = true;
};

struct ProcessedText {
  std::optional<std::u16string> text;  // none when it is the raw text: a plain label is not copied
  std::vector<UnderLineInfo> runs;     // sorted, and never overlapping
  std::vector<TextImgInfo> emoji;
};

int32_t EmojiSize(int32_t fontSize);

// Takes time in proportion to the text's length, whatever a player has typed.
ProcessedText ProcessText(std::u16string_view raw, const TextOptions& options);

// Replaces the emoji alone, and lists every piece with its place before and after.
std::u16string MapEmoji(std::u16string_view raw, const TextOptions& options, std::vector<ImgTextUnit>& units);

// Each blank as U+00A0, at which no line breaks.
std::u16string WithNonBreakingSpaces(std::u16string_view text);

}  // namespace Widgets
