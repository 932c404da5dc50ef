#include "core/json/Printer.h"

#include <charconv>
#include <cmath>

#include "engine/values/Characters.h"
#include "engine/values/Dictionary.h"

namespace TinyJSON {

std::optional<std::string> Printer::String(const Node& node) {
  // A per-thread buffer is reused: growing a new one would cost more than the writing.
  thread_local std::string kept;
  m_text.swap(kept);
  m_text.clear();
  m_depth = 0;
  std::optional<std::string> result;
  if (Write(node)) result = m_text;
  m_written.clear();
  m_text.swap(kept);
  return result;
}

bool Printer::Write(const Node& node) {
  switch (node.GetKind()) {
    case Node::Kind::NONE:
      return false;
    case Node::Kind::NULL_:
      m_text += "null";
      return true;
    case Node::Kind::BOOLEAN:
      m_text += node.AsBool() ? "true" : "false";
      return true;
    case Node::Kind::ULONG:
      WriteDigits(node.AsULong());
      return true;
    case Node::Kind::DOUBLE:
      WriteNumber(node.AsNumber());
      return true;
    case Node::Kind::STRING:
      WriteText(node.AsString());
      return true;
    case Node::Kind::ARRAY:
    case Node::Kind::TABLE:
      return WriteItems(node);
    default:
      WriteDigits(node.AsLong());
      return true;
  }
}

bool Printer::WriteItems(const Node& node) {
  const void* identity = node.SharedIdentity();
  if (identity && !m_written.insert(identity).second) return false;
  if (++m_depth > kMaximumDepth) return false;
  const char* brackets = node.IsArray() ? "[]" : "{}";
  m_text += brackets[0];
  bool isFirst = true;
  auto startItem = [&] {
    if (!isFirst) m_text += ',';
    isFirst = false;
    StartLine();
  };
  if (node.IsArray()) {
    for (const Node& item : node.AsArray()) {
      startItem();
      if (!Write(item)) return false;
    }
  } else {
    for (const auto& [key, value] : node.AsTable()) {
      startItem();
      WriteText(key);
      m_text += m_isPretty ? ": " : ":";
      if (!Write(value)) return false;
    }
  }
  --m_depth;
  if (!isFirst) StartLine();
  m_text += brackets[1];
  return true;
}

void Printer::StartLine() {
  if (!m_isPretty) return;
  m_text += '\n';
  m_text.append(m_depth, '\t');
}

template <class Whole>
void Printer::WriteDigits(Whole number) {
  char digits[24];
  m_text.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
}

void Printer::WriteNumber(double number) {
  if (std::isnan(number)) {
    m_text += "NaN";
  } else if (std::isinf(number)) {
    m_text += number > 0 ? "Infinity" : "-Infinity";
  } else if (!WriteShortNumber(number)) {
    char digits[32];
    const char* end = std::to_chars(digits, std::end(digits), number, std::chars_format::general, 15).ptr;
    for (const char* digit = digits; digit < end; ++digit) m_text += *digit == 'e' ? 'E' : *digit;
  }
}

// Most numbers in tables are whole or have a few decimals. A text of at most 15 digits that reads back as the number is
// also its text of 15 digits, and this finds it many times faster than the library makes it.
bool Printer::WriteShortNumber(double number) {
  const double size = std::abs(number);
  constexpr int kMostDecimals = 4;
  double scale = 1;
  for (int decimals = 0; decimals <= kMostDecimals && size * scale < 1e15; ++decimals, scale *= 10) {
    const auto scaled = static_cast<int64_t>(size * scale + 0.5);
    if (static_cast<double>(scaled) / scale != size) continue;
    if (number < 0) m_text += '-';
    const auto whole = static_cast<int64_t>(scale);
    WriteDigits(scaled / whole);
    if (decimals == 0) return true;
    // The leading 1, which preserves the zeros, is replaced by the point.
    const size_t point = m_text.size();
    WriteDigits(whole + scaled % whole);
    m_text[point] = '.';
    return true;
  }
  return false;
}

void Printer::WriteText(std::string_view text) {
  static constexpr std::string_view kMeanings = "\"\\\b\f\n\r\t", kEscapes = "\"\\bfnrt";
  m_text += '"';
  size_t begin = 0;
  for (size_t at = 0; at < text.size(); begin = at) {
    while (at < text.size() && !NeedsEscape(text[at])) ++at;
    m_text.append(text, begin, at - begin);
    if (at == text.size()) break;
    if (const size_t which = kMeanings.find(text[at]); which != std::string_view::npos) {
      m_text += '\\';
      m_text += kEscapes[which];
      ++at;
    } else {
      WriteUnits(Engine::ReadCharacter(text, at));
    }
  }
  m_text += '"';
}

bool Printer::NeedsEscape(char character) const {
  const auto byte = static_cast<uint8_t>(character);
  return byte < 0x20 || byte == '"' || byte == '\\' || (byte >= 0x80 && m_escapes);
}

// Writes a \u escape, or a surrogate pair of them.
void Printer::WriteUnits(char32_t character) {
  if (character >= 0x10000) {
    WriteUnits(0xD800 + ((character - 0x10000) >> 10));
    character = 0xDC00 + (character & 0x3FF);
  }
  m_text += "\\u";
  for (int shift = 12; shift >= 0; shift -= 4) m_text += "0123456789ABCDEF"[character >> shift & 0xF];
}

}  // namespace TinyJSON
