#include "app/reference/Comments.h"

#include <algorithm>
#include <array>
#include <regex>
#include <string_view>
#include <vector>

#include "engine/values/Text.h"

namespace Reference {
namespace {

// Leaves out examples in C++, which are indented lines of which one ends as no Lua does, and orders to clang-format.
std::string WithoutCode(const std::string& comment) {
  std::string text, block;
  bool isCode = false;
  const auto endBlock = [&] {
    if (!isCode) {
      text += block;
    } else if (const size_t last = text.find_last_not_of('\n'); last != text.npos && text[last] == ':') {
      text[last] = '.';  // it has announced the example
    }
    block.clear();
    isCode = false;
  };
  for (const std::string_view line : Engine::Split(comment, "\n")) {
    if (line.starts_with("clang-format ")) continue;
    const bool isIndented = line.starts_with("  ");
    if (!isIndented) endBlock();
    isCode = isCode || (isIndented && (line.ends_with(';') || line.ends_with('{') || line.ends_with('}')));
    (isIndented ? block : text).append(line) += "\n";
  }
  endBlock();
  while (text.ends_with('\n')) text.pop_back();
  return Engine::Replace(text, "\n\n\n", "\n\n");
}

// Leaves out references to source files: "sends it a table (Columns.h)".
void RemoveFileNames(std::string& text) {
  for (size_t open = text.find('('); open != std::string::npos; open = text.find('(', open + 1)) {
    const std::string_view inside = std::string_view(text).substr(open + 1, text.find(')', open) - open - 1);
    if (open == 0 || inside.find(' ') != inside.npos || !(inside.ends_with(".h") || inside.ends_with(".cpp"))) continue;
    --open;  // the space or the end of line before it
    text.erase(open, inside.size() + 3);
  }
}

// Lua's word for null. A `null` in backticks is that of JSON.
std::string WithNil(const std::string& text) {
  static const std::regex null(R"((^|[^`#"\w])([Nn])ull(?![`#"\w]))");
  return std::regex_replace(text, null, "$1$2il");
}

// Leaves out the clauses about how C++ holds an object, which scripts needn't know.
std::string WithoutOwnership(std::string text) {
  for (size_t word; (word = text.find("shared_ptr")) != text.npos;) {
    size_t start = text.find_last_of(".:", word);
    start = start == text.npos ? 0 : text.find_first_not_of(" \n", start + 1);
    const size_t end = text.find_first_not_of(".: \n", std::min(text.find_first_of(".:", word), text.size()));
    text.erase(start, end == text.npos ? end : end - start);
    if (start < text.size() && text[start] >= 'a' && text[start] <= 'z') text[start] += 'A' - 'a';
  }
  while (text.ends_with(' ') || text.ends_with('\n')) text.pop_back();
  return text;
}

// "yyyy" and "hh" are patterns, no words.
bool IsWord(std::string_view text) {
  const bool isPlain = std::ranges::all_of(
      text, [](char character) { return (character >= 'a' && character <= 'z') || character == '\''; });
  return isPlain && (text.size() < 2 || text.find_first_not_of(text[0]) != text.npos);
}

// The things that a single sentence names one after the other. Behind the only semicolon often stands a remark.
std::vector<std::string_view> Listed(std::string_view sentence, size_t count) {
  if (count > 2) return Engine::Split(sentence, "; ");
  return Engine::Split(sentence, sentence.find("; and ") == sentence.npos ? ", and " : "; and ");
}

}  // namespace

std::string Sentence(std::string comment) {
  if (comment.empty()) return comment;
  // Only a plain word: `name` or isOpen stay as they are written.
  if (IsWord(std::string_view(comment).substr(0, comment.find_first_of(" ,;:.")))) comment[0] += 'A' - 'a';
  const bool endsWithExample = comment.substr(comment.rfind('\n') + 1).starts_with("  ");
  if (!endsWithExample && std::string_view(".!?:").find(comment.back()) == std::string_view::npos) comment += ".";
  return comment;
}

std::string ForScripts(const std::string& comment) {
  std::string text = WithoutOwnership(WithNil(Engine::Replace(WithoutCode(comment), "::", ".")));
  if (text.ends_with('.') && text.find(' ') == text.npos) text.clear();  // the heading of a group, such as "Placement."
  RemoveFileNames(text);
  return Sentence(std::move(text));
}

std::string PartOf(const std::string& comment, size_t index, size_t count) {
  static constexpr std::array ordinals = {"first", "second", "third", "fourth", "fifth", "sixth", "seventh", "eighth"};
  static constexpr std::array numbers = {"two", "three", "four", "five", "six", "seven", "eight"};
  if (count < 2 || count > ordinals.size()) return comment;
  const std::string line = Engine::Replace(comment, "\n", " ");
  if (line.find(". ") == line.npos) {
    const std::vector<std::string_view> parts = Listed(line, count);
    if (parts.size() == count) {
      std::string_view part = parts[index];
      for (std::string_view word : {"and ", "then "}) {
        if (part.starts_with(word)) part.remove_prefix(word.size());
      }
      return Sentence(std::string(part));
    }
  }
  static const std::regex several(R"(\b(and|first|the second|last)\b|;)");
  if (!std::regex_search(line, several)) return comment;  // "in seconds" is about all of them
  return Sentence(comment) + " This is the " + ordinals[index] + " of " + numbers[count - 2] + ".";
}

}  // namespace Reference
