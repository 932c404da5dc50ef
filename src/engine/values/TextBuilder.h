#pragma once

#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// A string buffer that C++ and scripts both append to, for text that is too long to copy with each piece.
class TextBuilder {
 public:
  // Adds a text at the end, and returns the builder.
  TextBuilder& Append(std::string_view text) {
    m_text += text;
    return *this;
  }
  // Forgets all that was added.
  void Clear() { m_text.clear(); }
  int64_t Length() const { return static_cast<int64_t>(m_text.size()); }  // in bytes
  const std::string& ToString() const { return m_text; }
  std::string& Text() { return m_text; }

  static void Describe(TypeInfo<TextBuilder>& type);

 private:
  std::string m_text;
};

}  // namespace Engine
