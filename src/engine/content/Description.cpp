/*
 * Splits small text files into lines and words, and hands each meaningful line to a callback.
 * Words and text are views into the file's bytes, so a callback must copy what it wants to keep
 * longer than those.
 */
#include "engine/content/Description.h"

#include <algorithm>

#include "engine/content/ReadPart.h"
#include "engine/device/ContentMistakes.h"
#include "engine/values/Characters.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

// Lines are split at "\n" alone; counting "\r" as a blank keeps it out of the last word.
constexpr std::string_view kBlanks = " \t\r";

std::vector<std::string_view> WordsOf(std::string_view line) {
  std::vector<std::string_view> words;
  for (size_t start = line.find_first_not_of(kBlanks); start != line.npos;) {
    const size_t end = std::min(line.find_first_of(kBlanks, start), line.size());
    words.push_back(line.substr(start, end - start));
    start = line.find_first_not_of(kBlanks, end);
  }
  return words;
}

std::string PlaceOf(const AssetFile& file, int32_t line) {
  return file.path + ":" + std::to_string(line) + ": ";
}

}  // namespace

float DescriptionLine::Number(size_t index) const {
  // The message quotes the last word present, so the line must have at least one; ReadDescription
  // passes on no others. For the line "width", Number(1) complains that "width" should be followed
  // by a number.
  if (index >= words.size()) throw FormatError("\"" + std::string(words.back()) + "\" should be followed by a number");
  if (const auto number = ReadFloat(words[index])) return *number;
  throw FormatError("\"" + std::string(words[index]) + "\" is not a valid number");
}

void WarnOfLine(const AssetFile& file, const DescriptionLine& line, std::string_view mistake) {
  WarnOfMistake(PlaceOf(file, line.number).append(mistake));
}

void ReadDescription(const AssetFile& file, const std::function<void(const DescriptionLine& line)>& read) {
  const std::string_view text(reinterpret_cast<const char*>(file.bytes.data()), file.bytes.size());
  int32_t number = 0;
  for (const std::string_view line : Split(WithoutByteOrderMark(text), "\n")) {
    // Counted before blank lines and comments are skipped, so that messages give the line's true
    // place in the file.
    ++number;
    const DescriptionLine description{WordsOf(line), line, number};
    if (description.words.empty() || description.words[0].starts_with('#')) continue;
    ReadPart([&] { return PlaceOf(file, number); }, [&] { read(description); });
  }
}

}  // namespace Engine
