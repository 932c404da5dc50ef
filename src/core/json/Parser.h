#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "core/json/Node.h"

namespace TinyJSON {

// Reads JSON into a tree of nodes, from text and from the binary form of the content servers.
class Parser {
 public:
  // Nothing when the text is refused or holds no value. Beside JSON it takes block comments, tolerates missing closing
  // brackets at the end, and skips brackets, commas and colons around the one value. A NUL ends the text.
  // `refusedAt` gets the position just behind what was refused.
  static std::optional<Node> Load(std::string_view text, size_t* refusedAt = nullptr);

  // One value in the binary form, from the first byte; what follows it is ignored.
  // Throws ArgumentError for invalid data and RangeError where the bytes end too early.
  static Node LoadBinary(std::span<const uint8_t> bytes);
  // Reads an increment and merges it into `root`: members replace, tables are merged in turn, a null removes.
  // The result is `root`, or the increment itself when it is no table.
  static Node LoadBinary(std::span<const uint8_t> bytes, const Node& root);

  // The power of ten that numbers are scaled with: 0 below -308, infinity above 308.
  static double POW10(int exponent);
};

}  // namespace TinyJSON
