#pragma once

#include <optional>
#include <string>
#include <unordered_set>

#include "core/json/Node.h"

namespace TinyJSON {

// Writes a tree as JSON text: without any white space, or pretty, with each element on a line of its own indented by
// tabs. Numbers have 15 digits, as the servers and the stored files know them.
class Printer {
 public:
  // `escape` writes all characters beyond ASCII as \u escapes.
  explicit Printer(bool pretty = false, bool escape = false) : m_isPretty(pretty), m_escapes(escape) {}

  // Nothing when the tree has an `empty` node, one list or table in two places, or more than 512 levels.
  std::optional<std::string> String(const Node& node);

 private:
  bool Write(const Node& node);
  bool WriteItems(const Node& node);
  template <class Whole>
  void WriteDigits(Whole number);
  void WriteNumber(double number);
  bool WriteShortNumber(double number);
  void WriteText(std::string_view text);
  bool NeedsEscape(char character) const;
  void WriteUnits(char32_t character);
  void StartLine();

  bool m_isPretty;
  bool m_escapes;
  int m_depth = 0;
  std::string m_text;
  std::unordered_set<const void*> m_written;  // the lists and tables that could come a second time
};

}  // namespace TinyJSON
