/*
 * Turns the marks of web links in a text into plain labels, and lists where each mark stood in the
 * input.
 */
#include "services/consent/PrivacyAlert.h"

#include "engine/values/Characters.h"
#include "engine/values/Text.h"

std::string PrivacyAlert::ParseText(std::string_view text, std::vector<LinkItem>& items) {
  items.clear();
  std::string plain;
  int32_t units = 0;  // of what has been taken off the text
  while (true) {
    const size_t open = text.find('{'), close = text.find('}', open);
    if (close == text.npos) return plain.append(text);
    const std::string_view before = text.substr(0, open), mark = text.substr(open, close - open + 1);
    const int32_t start = units + Engine::UnitCount(before);
    // Counts the whole mark, not its label, so positions refer to the input: in "Go {a@http}" the
    // mark has start 3 and end 10. A mark with two "@" is no link and stays.
    units = start + Engine::UnitCount(mark);

    const std::vector<std::string_view> pieces = Engine::Split(mark.substr(1, mark.size() - 2), "@");
    const bool isLink = pieces.size() == 2 && Engine::Trim(pieces[1]).starts_with("http");
    if (isLink) items.push_back({start, units - 1, std::string(pieces[0]), std::string(Engine::Trim(pieces[1]))});
    plain.append(before).append(isLink ? pieces[0] : mark);
    text.remove_prefix(close + 1);
  }
}
