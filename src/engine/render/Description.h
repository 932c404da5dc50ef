#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/content/AssetKinds.h"

namespace Engine {

class PropertyValues;

// The small files that describe shaders, materials and atlases: a line for each fact, its first word says what it is,
// blanks separate the words. What follows a '#' at the beginning of a line is a comment.
struct DescriptionLine {
  std::vector<std::string_view> words;
  std::string_view text;  // the whole line, which lies in the file's bytes
  int32_t number = 0;     // counts from 1
  std::string_view Word(size_t index) const { return index < words.size() ? words[index] : std::string_view(); }
  float Number(size_t index) const;  // throws FormatError
};
std::vector<DescriptionLine> ReadDescription(const AssetFile& file);

// "float _Cutoff 0.5", "int _Mode 2", "colour _Color 1 1 1 1", "vector _Area 0 0 1 1", "texture _MainTex UI/Foo/bar".
// False when the line is about something else.
bool ReadProperty(const DescriptionLine& line, const AssetFile& file, PropertyValues& values);

}  // namespace Engine
