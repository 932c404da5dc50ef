/*
 * Writes parameters in square brackets into names, and reads or removes them again.
 */
#include "core/text/Parameters.h"

#include "engine/scene/Node.h"
#include "engine/values/Characters.h"
#include "engine/values/Numbers.h"

namespace {

int64_t ReadParameter(std::string_view name, size_t index) {
  const std::vector<std::string> parameters = GetParamList(name);
  // A missing parameter and one that is no number both give 0, just like "[0]".
  return index < parameters.size() ? Engine::ReadInt64(parameters[index]).value_or(0) : 0;
}

}  // namespace

std::string AddParam(const Engine::Value& value) {
  // Null adds no bracket at all, so in AddParamList the later values move up: 7, null, 3 gives
  // "[7][3]".
  return value.IsNull() ? "" : "[" + value.Text() + "]";
}

std::string AddParamList(const std::vector<Engine::Value>& values) {
  std::string text;
  for (const Engine::Value& value : values) text += AddParam(value);
  return text;
}

std::vector<std::string> GetParamList(std::string_view text) {
  std::vector<std::string> parameters;
  size_t start = 0, end = 0;
  for (size_t next = 0; next < text.size();) {
    const size_t place = next;
    const char32_t character = Engine::ReadCharacter(text, next);
    if (character == '[') {
      if (next == text.size()) break;
      start = next;
    } else if (character == ']') {
      end = place;
    }
    // Runs after each character. A new opening bracket puts `start` past `end`, which stops the
    // copying until the next closing one. Empty brackets give nothing, so "item[][3]" has "3" as
    // its first parameter.
    if (start < end)
      parameters.insert(parameters.end(), Engine::UnitsOf(character), std::string(text.substr(start, end - start)));
  }
  return parameters;
}

std::string WithoutParamList(std::string name) {
  const size_t first = name.find('['), last = name.rfind(']');
  // With "]a[" the length to erase would be negative, so such a name stays as it is.
  if (first != name.npos && last != name.npos && first < last) name.erase(first, last - first + 1);
  return name;
}

void RemoveParamList(Engine::Node* node) {
  if (node) node->SetName(WithoutParamList(node->Name()));
}

int64_t GetIapInstantIdByItemName(std::string_view name) {
  return ReadParameter(name, 0);
}

int64_t GetIapProjectIdByItemName(std::string_view name) {
  return ReadParameter(name, 1);
}
