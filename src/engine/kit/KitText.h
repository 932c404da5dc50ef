#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class KitFont;

// A label's text in the form that text generators understand. Labels have tags of their own: [b] and [/b] for bold, [i]
// and [/i] for italic, [u] and [/u] or <u> and </u> for underlined, and [-], which ends a colour. Symbols of the font
// are single characters here.
struct KitText {
  struct Run {
    int32_t begin, end;
  };

  std::u16string units;
  bool hasMarkup = true;
  std::vector<int32_t> origins;  // where each unit stands in the label's text, and the end
  std::vector<Run> underlined;
  std::vector<Run> characters;  // the units between the tags

  static KitText Read(std::u16string_view text, bool hasMarkup, const KitFont* symbols);
  std::u16string WithoutTags(Run run) const;
  std::u16string WithoutTags() const { return WithoutTags({0, static_cast<int32_t>(units.size())}); }
  // Where the part ends that has so many units without its tags. Tags behind it belong to it.
  int32_t EndOfPart(int32_t unitsWithoutTags) const;

 private:
  void FindCharacters();
};

}  // namespace Engine
