#pragma once

#include <string_view>

// Functions that return the sentence in which the compiler describes them, template arguments included:
//
//   const char* CompilerSentences::OfType() [with T = Gate::Door]      GCC
//   const char *CompilerSentences::OfType() [T = Gate::Door]           clang
//
// GCC omits the namespace of the function from the names, so these stand in one of their own. They return no
// string_view, because GCC would explain that type in the same sentence.
namespace CompilerSentences {
template <class T>
constexpr const char* OfType() {
  return __PRETTY_FUNCTION__;
}
template <auto Member>
constexpr const char* OfMember() {
  return __PRETTY_FUNCTION__;
}
template <class E, E... Values>
constexpr const char* OfValues() {
  return __PRETTY_FUNCTION__;
}

// What stands between the name of the last parameter and the bracket that ends the sentence.
constexpr std::string_view LastArgument(std::string_view sentence, std::string_view parameter) {
  sentence.remove_prefix(sentence.find(parameter) + parameter.size());
  sentence.remove_suffix(1);
  return sentence;
}
}  // namespace CompilerSentences

// The names that the compiler knows, so that nobody writes them a second time. The assertions at the end stop the build
// with a compiler that writes its sentences in yet another way; without them its names would be silently wrong.
namespace Engine {

// The name of a type as the compiler writes it: "Gate::Door".
template <class T>
constexpr std::string_view CppName() {
  return CompilerSentences::LastArgument(CompilerSentences::OfType<T>(), "T = ");
}

// The name of a member without its class: "key" for &Gate::Door::key.
template <auto Member>
constexpr std::string_view MemberName() {
  std::string_view name = CompilerSentences::LastArgument(CompilerSentences::OfMember<Member>(), "Member = ");
  if (name.ends_with(')')) name.remove_suffix(1);  // GCC puts static members in brackets
  return name.substr(name.rfind(':') + 1);
}

// Enumerators, with a cast for each number that has none: "Gate::Side::Left, (Gate::Side)7". IsEnumerator tells them
// apart; clang begins both with a bracket when the type stands in an anonymous namespace.
template <class E, E... Values>
constexpr std::string_view EnumeratorNames() {
  std::string_view names = CompilerSentences::LastArgument(CompilerSentences::OfValues<E, Values...>(), "Values = ");
  names.remove_prefix(1);  // a list stands in {} or in <>
  names.remove_suffix(1);
  return names;
}

constexpr bool IsEnumerator(std::string_view name) {
  return !name.starts_with('(') || name.starts_with("(anonymous namespace)::");
}

// Whether no other file can name the type, because it stands in an anonymous namespace or inside a function. Its
// template arguments don't count. clang doesn't write the function of a local type, so with clang a type of the global
// namespace passes, too.
template <class T>
constexpr bool IsPrivateType() {
  int depth = 0;
  bool isQualified = false;
  for (const char c : CppName<T>()) {
    depth += (c == '<') - (c == '>');
    if (depth == 0 && (c == '}' || c == ')')) return true;
    isQualified |= depth == 0 && c == ':';
  }
#ifdef __clang__
  return !isQualified;
#else
  return false;
#endif
}

}  // namespace Engine

namespace CompilerNameSamples {
enum class Side { Left = 1 };
struct Door {
  int key;
  static int count;
};
namespace {
struct Hidden {};
enum class HiddenSide { Left = 1 };
}  // namespace
static_assert(Engine::CppName<Door>() == "CompilerNameSamples::Door");
static_assert(Engine::MemberName<&Door::key>() == "key" && Engine::MemberName<&Door::count>() == "count");
static_assert(Engine::EnumeratorNames<Side, Side(0), Side::Left>() ==
              "(CompilerNameSamples::Side)0, CompilerNameSamples::Side::Left");
static_assert(Engine::IsEnumerator(Engine::EnumeratorNames<HiddenSide, HiddenSide::Left>()) &&
              !Engine::IsEnumerator(Engine::EnumeratorNames<HiddenSide, HiddenSide(0)>()));
static_assert(Engine::IsPrivateType<Hidden>() && !Engine::IsPrivateType<Door>());
}  // namespace CompilerNameSamples
