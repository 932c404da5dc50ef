#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/content/AssetKinds.h"

namespace Engine {

// A line of the small files that describe shaders, materials, atlases, meshes, curves and the like. Its first word says
// what it is about; blanks and tabs separate the words.
struct DescriptionLine {
  std::vector<std::string_view> words;
  std::string_view text;  // the whole line, which lies in the file's bytes
  int32_t number = 0;     // counts from 1
  std::string_view Word(size_t index) const { return index < words.size() ? words[index] : std::string_view(); }
  float Number(size_t index) const;  // throws FormatError
};

// Calls `read` for each line that is neither empty nor a comment, which begins with '#'. Whatever a line throws is
// logged with file and line, and the others are still read.
void ReadDescription(const AssetFile& file, const std::function<void(const DescriptionLine& line)>& read);

// Logs a mistake in a line that is used all the same.
void WarnOfLine(const AssetFile& file, const DescriptionLine& line, std::string_view mistake);

}  // namespace Engine
