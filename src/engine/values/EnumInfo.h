#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/values/CompilerNames.h"

namespace Engine {

class EnumInfo;

// One member of an enumeration. Each exists once, so scripts compare members and use them as keys.
struct EnumMember {
  const EnumInfo* enumeration;
  std::string name;
  int64_t number;
};

// What an enumeration says beyond its enumerators, whose names the compiler tells: nobody writes them a second time.
// Most say nothing. One that has to declares this beside itself, in its namespace, and defines it in a .cpp file:
//
//   void Describe(Engine::EnumDescription<Operation>& type) { type.Name(Operation::NotEqual, "不等于"); }
template <class E>
class EnumDescription {
 public:
  explicit EnumDescription(EnumInfo& info) : m_info(info) {}
  // A name that is no C++ identifier, or a member whose number lies far from all others.
  EnumDescription& Name(E member, std::string_view name);
  EnumDescription& Named(std::string_view fullName);

 private:
  EnumInfo& m_info;
};

// Value to name and back. Names need not be C++ identifiers.
class EnumInfo {
 public:
  using Member = EnumMember;

  std::string_view Name() const { return m_name; }          // "Type"
  std::string_view FullName() const { return m_fullName; }  // "JSONObject.Type"
  std::span<const Member> Members() const { return m_members; }
  std::string NameOf(int64_t number) const;         // an unknown number is written in decimal
  const Member* Find(std::string_view name) const;  // exact
  const Member* Find(int64_t number) const;
  // The member of that number. An unknown number gets one of its own, named in decimal.
  const Member& At(int64_t number) const;

  EnumInfo(const EnumInfo&) = delete;
  EnumInfo& operator=(const EnumInfo&) = delete;

 private:
  template <class T>
  friend class EnumDescription;
  template <class E>
  friend const EnumInfo& EnumOf();

  // The enumerators of consecutive numbers as the compiler prints them: "N::Kind::Null, (N::Kind)1, N::Kind::Text".
  struct Names {
    std::string_view text;
    int64_t first;
    bool areFlags = false;  // flags: each number is twice the one before
  };
  EnumInfo(std::string_view cppName, std::span<const Names> names, void (*describe)(EnumInfo&));
  void AddNames(const Names& names);
  void SetName(int64_t number, std::string_view name);
  void Rename(std::string_view fullName);

  std::string m_name, m_fullName;
  std::vector<Member> m_members;  // by number
};

template <class E>
EnumDescription<E>& EnumDescription<E>::Name(E member, std::string_view name) {
  m_info.SetName(static_cast<int64_t>(member), name);
  return *this;
}
template <class E>
EnumDescription<E>& EnumDescription<E>::Named(std::string_view fullName) {
  m_info.Rename(fullName);
  return *this;
}

namespace EnumNames {

constexpr int64_t kFirst = -16;
constexpr int kStep = 128;  // numbers probed at once; probing goes on while a batch has a named one
constexpr int kMostSteps = 64;

template <class E, int64_t First, int64_t... I>
constexpr std::string_view TextFrom(std::integer_sequence<int64_t, I...>) {
  return EnumeratorNames<E, static_cast<E>(First + I)...>();
}

constexpr bool HasName(std::string_view text) {
  if (IsEnumerator(text)) return true;
  for (size_t comma = text.find(','); comma != text.npos; comma = text.find(',', comma + 1)) {
    if (IsEnumerator(text.substr(comma + 2))) return true;
  }
  return false;
}

template <class E, int64_t First, class Add>
void Collect(const Add& add) {
  using Number = std::underlying_type_t<E>;
  // Numbers beyond a small underlying type would wrap around.
  constexpr int64_t last = sizeof(Number) == 1 ? (std::is_signed_v<Number> ? 127 : 255) : kStep * kMostSteps;
  constexpr int64_t count = last - First + 1 < kStep ? last - First + 1 : kStep;
  if constexpr (count > 0) {
    constexpr std::string_view text = TextFrom<E, First>(std::make_integer_sequence<int64_t, count>());
    add(text, First);
    if constexpr (HasName(text)) Collect<E, First + count>(add);
  }
}

constexpr int kFirstFlag = 7;
template <class E, int... I>
constexpr std::string_view FlagsText(std::integer_sequence<int, I...>) {
  return EnumeratorNames<E, static_cast<E>(int64_t{1} << (kFirstFlag + I))...>();
}

}  // namespace EnumNames

// Not inlined, like ClassOf: see TypeInfo.h.
template <class E>
[[gnu::noinline]] const EnumInfo& EnumOf() {
  static const EnumInfo info = [] {
    std::vector<EnumInfo::Names> names;
    constexpr int64_t first = std::is_signed_v<std::underlying_type_t<E>> ? EnumNames::kFirst : 0;
    EnumNames::Collect<E, first>([&](std::string_view text, int64_t from) { names.push_back({text, from}); });
    if constexpr (sizeof(E) > 1) {
      constexpr int bits = (sizeof(E) > 4 ? 31 : sizeof(E) * 8 - 1) - EnumNames::kFirstFlag;
      names.push_back(
          {EnumNames::FlagsText<E>(std::make_integer_sequence<int, bits>()), 1 << EnumNames::kFirstFlag, true});
    }
    return EnumInfo(CppName<E>(), names, [](EnumInfo& info) {
      EnumDescription<E> description(info);
      if constexpr (requires { Describe(description); }) Describe(description);
    });
  }();
  return info;
}

// "Left" for Side::Left; an unknown number is written in decimal.
template <class E>
requires std::is_enum_v<E> std::string NameOf(E value) {
  return EnumOf<E>().NameOf(static_cast<int64_t>(value));
}

}  // namespace Engine
