/*
 * Translates the engine's type descriptions into the type names that the reference shows to script
 * authors. The direction matters: GivenType describes what a script may pass in, ReturnedType what
 * it gets back, and both leave kinds that read the same either way to PlainType. Callbacks turn
 * the direction round, since their arguments come from the engine and their result from the
 * script. The functions call each other recursively for elements, keys and signatures. The rest
 * makes names for parameters that Lua accepts.
 */
#include "app/reference/ScriptTypes.h"

#include <algorithm>
#include <vector>

#include "engine/values/ClassInfo.h"
#include "engine/values/Names.h"

namespace Reference {
namespace {

using Kind = Engine::Type::Kind;

// A type without class information becomes "any". Names with "<" in them, as templates have, are
// shown as plain "userdata".
std::string ClassName(const Engine::Type& type) {
  const std::string name(type.classInfo ? type.classInfo().FullName() : "any");
  return name.find('<') == name.npos ? name : "userdata";
}

// `arguments` is a list that ends with a null pointer, and may itself be null, which gives
// "fun()". `given` may be shorter than the list or hold empty names; those arguments are named
// after their types.
std::string FunctionWith(const Engine::Type* const* arguments, const std::vector<std::string>& given = {}) {
  std::string text = "fun(";
  std::vector<std::string> names;
  for (; arguments && *arguments; ++arguments) {
    const size_t place = names.size();
    const bool isNamed = place < given.size() && !given[place].empty();
    const std::string wanted = isNamed ? LuaName(given[place]) : NameAfterType(**arguments);
    std::string name = wanted;
    // Keeps the names distinct: two unnamed integers become "number" and "number2".
    for (int number = 2; std::ranges::find(names, name) != names.end(); ++number)
      name = wanted + std::to_string(number);
    text += (names.empty() ? "" : ", ") + name + ": " + ReturnedType(**arguments);
    names.push_back(std::move(name));
  }
  return text + ")";
}

// Without the types that depend on the direction.
std::string PlainType(const Engine::Type& type) {
  // Lists, dictionaries and tables would end up as "any" here, so callers have to deal with them
  // first.
  switch (type.kind) {
    case Kind::Void:
      return "nil";
    case Kind::Bool:
      return "boolean";
    case Kind::Integer:
      return "integer";
    case Kind::Float:
      return "number";
    case Kind::Text:
    case Kind::Bytes:
      return "string";
    case Kind::Enumeration:
      return std::string(type.enumInfo().FullName());
    case Kind::Vector2:
      return "Engine.Vector2";
    case Kind::Vector3:
      return "Engine.Vector3";
    case Kind::Vector4:
      return "Engine.Vector4";
    case Kind::Quaternion:
      return "Engine.Quaternion";
    case Kind::Colour:
      return "Engine.Colour";
    case Kind::Object:
    case Kind::Record:
      return ClassName(type);
    case Kind::ScriptTable:
      return "table";
    case Kind::Function:
      return CallbackType(type, {});
    case Kind::Listeners:
      // The whole signature is taken as arguments here, whereas CallbackType skips a result at its
      // front.
      return "Engine.Event<" + FunctionWith(type.signature) + ">";
    default:
      return "any";
  }
}

// Without the parentheses, the brackets after "fun(): string" would seem to belong to the result
// and not to the function.
std::string InList(const std::string& element) {
  return (element.starts_with("fun(") ? "(" + element + ")" : element) + "[]";
}

}  // namespace

// With a signature of Bool and Integer and the name "row", this gives "fun(row: integer):
// boolean". A missing or empty signature gives just "function".
std::string CallbackType(const Engine::Type& type, const std::vector<std::string>& names) {
  if (!type.signature || !*type.signature) return "function";
  const std::string text = FunctionWith(type.signature + 1, names);  // the first one is the result
  const Engine::Type& result = **type.signature;
  return result.kind == Kind::Void ? text : text + ": " + GivenType(result);
}

std::string GivenType(const Engine::Type& type) {
  switch (type.kind) {
    case Kind::Bool:
      return type.takesNumber ? "boolean|number" : "boolean";
    case Kind::List:
      // The element of a list may be unknown, while a dictionary must have both its key and its
      // element set, as they are used unchecked.
      return type.element ? InList(GivenType(*type.element)) : "table";
    case Kind::Dictionary:
      return "table<" + GivenType(*type.key) + ", " + GivenType(*type.element) + ">";
    case Kind::Table:
      return "table";
    default:
      return PlainType(type);
  }
}

std::string ReturnedType(const Engine::Type& type) {
  switch (type.kind) {
    case Kind::List:
      if (!type.element) return "Engine.List<any>";
      // Arrays come back as "integer[]", other lists as "Engine.List<integer>". PlainText tells
      // the first index, 1 or 0, from this very spelling, so the two must change together.
      return type.isArray ? InList(ReturnedType(*type.element)) : "Engine.List<" + ReturnedType(*type.element) + ">";
    case Kind::Dictionary:
      return "Engine.Dictionary<" + ReturnedType(*type.key) + ", " + ReturnedType(*type.element) + ">";
    case Kind::Table:
      return "Engine.Dictionary<string, any>";
    default:
      return PlainType(type);
  }
}

std::string NameAfterType(const Engine::Type& type) {
  switch (type.kind) {
    case Kind::Bool:
      return "flag";
    case Kind::Integer:
    case Kind::Float:
      return "number";
    case Kind::Text:
    case Kind::Bytes:
      return "text";
    case Kind::Vector2:
    case Kind::Vector3:
    case Kind::Vector4:
      return "vector";
    case Kind::Quaternion:
      return "rotation";
    case Kind::Colour:
      return "colour";
    case Kind::Function:
      return "callback";
    case Kind::List:
      return "list";
    case Kind::Dictionary:
    case Kind::Table:
    case Kind::ScriptTable:
      return "values";
    case Kind::Object:
    case Kind::Record:
    case Kind::Enumeration: {
      std::string name(Engine::ShortName(PlainType(type)));
      // Only the first letter is lowered: "RigidBody" becomes "rigidBody".
      if (!name.empty() && name[0] >= 'A' && name[0] <= 'Z') name[0] += 'a' - 'A';
      return name;
    }
    default:
      return "value";
  }
}

bool IsLuaName(std::string_view name) {
  static const std::vector<std::string_view> reserved = {
      "and", "break", "do",  "else", "elseif", "end",    "false",  "for",  "function", "goto",  "if",
      "in",  "local", "nil", "not",  "or",     "repeat", "return", "then", "true",     "until", "while"};
  // Compares plain ASCII ranges, so that the result doesn't depend on the locale.
  const auto isPart = [](char character) {
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
           (character >= '0' && character <= '9') || character == '_';
  };
  return !name.empty() && !(name[0] >= '0' && name[0] <= '9') && std::ranges::all_of(name, isPart) &&
         std::ranges::find(reserved, name) == reserved.end();
}

// The underscore turns a reserved word into a usable name: "end" becomes "end_".
std::string LuaName(std::string name) {
  return IsLuaName(name) ? name : name + "_";
}

}  // namespace Reference
