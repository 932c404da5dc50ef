/*
 * Converts a value behind an untyped pointer to a short text and back, choosing the form by the
 * value's type. Vectors, colours and the integer pair are handled here directly in memory, while
 * the other kinds pass through a Value and the type's own read and write functions. WriteText and
 * ReadText don't test whether a type has a text form, so HasTextForm must be true for it before
 * either is called.
 */
#include "engine/content/FieldText.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cstdio>
#include <cstring>

#include "engine/values/ClassInfo.h"
#include "engine/values/Conversion.h"
#include "engine/values/Error.h"
#include "engine/values/HtmlColour.h"
#include "engine/values/IntVector2.h"
#include "engine/values/Numbers.h"
#include "engine/values/RecordFormat.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

// The number of float components of a vector or colour; 0 for other kinds.
size_t PartsOf(const Type& type) {
  return RecordFormat::PartsOf(type.kind).size();
}

std::string WriteParts(const void* place, size_t count) {
  std::string text;
  for (size_t i = 0; i < count; ++i) {
    if (i) text += ' ';
    text += ToText(static_cast<const float*>(place)[i]);
  }
  return text;
}

// Colours that are exact in 8 bits are written in hexadecimal, which people read more easily.
std::string WriteColour(const void* place) {
  const Colour& colour = *static_cast<const Colour*>(place);
  // Goes to bytes and back and compares the bits. A component of 0.5 isn't a whole number of
  // 255ths, so it comes back different and the colour is written as four floats; so is one with a
  // negative zero.
  const Colour32 bytes = colour;
  const Colour again = bytes;
  if (std::memcmp(&again, &colour, sizeof(Colour)) != 0) return WriteParts(place, 4);
  // Holds the "#", eight hexadecimal digits and the closing zero.
  char text[10];
  std::snprintf(text, sizeof(text), "#%02X%02X%02X%02X", bytes.r, bytes.g, bytes.b, bytes.a);
  return text;
}

// Collects the numbers in a local array first, so a text that fails halfway leaves `place`
// unchanged. The array limits `count` to 4. Repeated blanks between numbers are allowed.
bool ReadParts(float* place, size_t count, std::string_view text) {
  std::array<float, 4> parts;
  size_t found = 0;
  for (const std::string_view part : Split(Trim(text), " ")) {
    if (part.empty()) continue;
    const std::optional<float> value = ReadFloat(part);
    // The count is tested before storing: with two components, "1 2 3" is refused at the 3 and
    // nothing is written past the end.
    if (!value || found == count) return false;
    parts[found++] = *value;
  }
  if (found != count) return false;
  std::copy_n(parts.begin(), count, place);
  return true;
}

bool IsIntVector(const Type& type) {
  return &type == &TypeOf<IntVector2>();
}

bool ReadIntVector(IntVector2& place, std::string_view text) {
  text = Trim(text);
  // Without a blank, find gives npos, and substr would throw for it; the size gives an empty text
  // for y instead. For "3 4" the blank is at 1, so x is read from "3" and y from " 4".
  const size_t blank = std::min(text.find(' '), text.size());
  const std::optional<int32_t> x = ReadInt32(text.substr(0, blank)), y = ReadInt32(text.substr(blank));
  if (x && y) place = {*x, *y};
  return x && y;
}

// A null Value tells the caller that the text doesn't fit the type.
Value ReadValue(const Type& type, std::string_view text) {
  switch (type.kind) {
    case Type::Kind::Text:
      return text;
    case Type::Kind::Bool:
      if (const auto value = ReadBool(text)) return *value;
      break;
    case Type::Kind::Integer:
      if (const auto value = ReadInt64(text)) return *value;
      break;
    case Type::Kind::Float:
      if (const auto value = ReadDouble(text)) return *value;
      break;
    case Type::Kind::Enumeration:
      // Names of members come first; a number is accepted too, even if no member has it.
      if (const EnumMember* member = type.enumInfo().Find(text)) return member->number;
      if (const auto value = ReadInt64(text)) return *value;
      break;
    default:
      break;
  }
  return {};
}

}  // namespace

bool HasTextForm(const Type& type) {
  switch (type.kind) {
    case Type::Kind::Text:
    case Type::Kind::Bool:
    case Type::Kind::Integer:
    case Type::Kind::Float:
    case Type::Kind::Enumeration:
      return type.read && type.write;
    default:
      return PartsOf(type) > 0 || IsIntVector(type);
  }
}

std::string WriteText(const Type& type, const void* place) {
  // Must come before the general case, as a colour also has float parts and would never be written
  // in hexadecimal.
  if (type.kind == Type::Kind::Colour) return WriteColour(place);
  if (const size_t parts = PartsOf(type)) return WriteParts(place, parts);
  if (IsIntVector(type)) {
    const auto& pair = *static_cast<const IntVector2*>(place);
    return ToText(pair.x) + ' ' + ToText(pair.y);
  }
  const Value value = type.read(place);
  if (type.kind == Type::Kind::Bool) return value.AsBool().value_or(false) ? "true" : "false";
  if (type.kind == Type::Kind::Enumeration) return MemberFrom(value)->name;
  return value.Text();
}

void ReadText(const Type& type, void* place, std::string_view text) {
  const auto refuse = [&] { throw FormatError("\"" + std::string(text) + "\" doesn't fit"); };
  if (const size_t parts = PartsOf(type)) {
    if (type.kind == Type::Kind::Colour) {
      // A colour that isn't in HTML form may still be four floats, such as "1 0.5 0 1", so failing
      // here is no error yet.
      if (const auto colour = ReadHtmlColour(text)) {
        *static_cast<Colour*>(place) = *colour;
        return;
      }
    }
    if (!ReadParts(static_cast<float*>(place), parts, text)) refuse();
    return;
  }
  if (IsIntVector(type)) {
    if (!ReadIntVector(*static_cast<IntVector2*>(place), text)) refuse();
    return;
  }
  const Value value = ReadValue(type, text);
  if (value.IsNull()) refuse();
  type.write(place, value);
}

std::string NameInTemplates(const FieldInfo& field) {
  constexpr std::string_view stored = "stored";
  // "storedTarget" loses its first six characters and becomes "target". A field that isn't hidden,
  // or is called just "stored", keeps its name.
  if (!field.isHidden || !field.name.starts_with(stored) || field.name.size() == stored.size()) return field.name;
  std::string name = field.name.substr(stored.size());
  name[0] = static_cast<char>(std::tolower(name[0]));
  return name;
}

}  // namespace Engine
