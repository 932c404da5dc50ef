#pragma once

#include "engine/values/Type.h"

namespace Engine {

template <class T>
struct Conversion;

// A bool parameter for which scripts may also pass a number: 0 is false, any other is true. Nil is false, or the
// described default. A plain `bool` refuses numbers, because 0 is true in Lua.
class Flag {
 public:
  constexpr Flag(bool value = false) : m_value(value) {}
  constexpr operator bool() const { return m_value; }

 private:
  bool m_value;
};

template <>
struct Conversion<Flag> {
  static constexpr Type::Kind kind = Type::Kind::Bool;
  static Value To(Flag flag) { return static_cast<bool>(flag); }
  static Flag From(const Value& value);
  static constexpr void Fill(Type& type) { type.takesNumber = true; }
};

}  // namespace Engine
