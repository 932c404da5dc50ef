#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class SpriteAtlas;
class Texture;

// A few characters that are shown as one picture, as ":)".
struct KitSymbol {
  // The characters, as ":)".
  std::string sequence;
  // The picture, by its name in the atlas of the font or of the emoji.
  std::string spriteName;

  static void Describe(TypeInfo<KitSymbol>& type);
  // Whether the atlas has its sprite.
  bool IsValid(const SpriteAtlas* atlas) const;
};

// Knows the emoji that players type. Labels that use emoji ask the one that was set.
class KitEmojiSource {
 public:
  virtual ~KitEmojiSource() = default;
  virtual Texture* MainTexture() = 0;
  // The symbol that begins at this unit of the text, within so many units; null when there is none.
  virtual std::shared_ptr<KitSymbol> MatchEmoji(const std::string& text, int32_t offset, int32_t length) = 0;

  // The source must outlive the labels, or reset this pointer.
  static KitEmojiSource*& current;
};

}  // namespace Engine
