/*
 * Turns the text of a description file into lines of words, and single lines into property values.
 * ReadDescription splits the bytes without copying them. ReadProperty takes one of these lines and
 * stores its value under the name in the second word; it leaves lines of other kinds to its
 * caller.
 */
#include "engine/render/Description.h"

#include "engine/device/Log.h"
#include "engine/render/PropertyValues.h"
#include "engine/render/Texture.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace Engine {

float DescriptionLine::Number(size_t index) const {
  if (const auto number = ReadFloat(Word(index))) return *number;
  throw FormatError("\"" + std::string(Word(index)) + "\" is not a valid number for \"" + std::string(Word(0)) + "\"");
}

// The words and text are views into file.bytes, so the lines must not outlive them.
std::vector<DescriptionLine> ReadDescription(const AssetFile& file) {
  const std::string_view text(reinterpret_cast<const char*>(file.bytes.data()), file.bytes.size());
  std::vector<DescriptionLine> lines;
  int32_t number = 0;
  for (const std::string_view line : Split(text, "\n")) {
    ++number;
    if (Trim(line).starts_with('#')) continue;
    DescriptionLine read{{}, line, number};
    for (const std::string_view word : Split(Trim(line), " ")) {
      if (!word.empty()) read.words.push_back(word);
    }
    if (!read.words.empty()) lines.push_back(std::move(read));
  }
  return lines;
}

bool ReadProperty(const DescriptionLine& line, const AssetFile& file, PropertyValues& values) {
  const std::string_view kind = line.Word(0), name = line.Word(1);
  if (kind == "float") {
    values.SetFloat(name, line.Number(2));
  } else if (kind == "int") {
    values.SetInt(name, ToInteger(line.Number(2)));
  } else if (kind == "colour" || kind == "vector") {
    values.SetVector(name, {line.Number(2), line.Number(3), line.Number(4), line.Number(5)});
  } else if (kind == "texture") {
    const std::string_view path = line.Word(2);
    Asset* texture = path.empty() ? nullptr : file.find(path, ClassOf<Texture>());
    // An empty path sets null silently; one that isn't found sets null with a warning.
    if (!path.empty() && !texture) Log::Warning(file.path + ": there is no texture \"" + std::string(path) + "\"");
    values.SetTexture(name, static_cast<Texture*>(texture));
  } else {
    return false;
  }
  return true;
}

}  // namespace Engine
