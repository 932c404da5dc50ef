/*
 * Writes the finished pages as indented text, in the order in which they come. Each page starts
 * with its name and bases, followed by its comment and one line per member with that member's
 * comment below. LineOf picks the form of a member's line and asks OperatorLine first, so that
 * metamethods appear as the expressions that scripts write. Types and defaults are printed as the
 * pages hold them.
 */
#include "app/reference/PlainText.h"

#include <map>

#include "engine/values/Text.h"

namespace Reference {
namespace {

void AddComment(std::string& text, const std::string& comment, const std::string& indentation) {
  if (comment.empty()) return;
  for (const std::string_view line : Engine::Split(comment, "\n")) {
    // Blank lines within a comment are kept, but without trailing spaces.
    if (!line.empty()) text += indentation;
    text.append(line) += "\n";
  }
}

// Authors ask this of each list: the kinds that come back differ.
std::string IndexNote(const std::string& type) {
  if (type.starts_with("Engine.List<")) return " (index from 0)";
  return type.ends_with("[]") ? " (index from 1)" : "";
}

// Metamethods as scripts write them: "Engine.Vector3 + Engine.Vector3 -> Engine.Vector3", "#Engine.List -> integer".
// Empty for all other members.
std::string OperatorLine(const Page& page, const PageMember& member) {
  if (!member.name.starts_with("__") || member.kind != PageMember::Kind::Method) return {};
  const auto operand = [&](size_t index) {
    // Stands in with "any" when a metamethod declares fewer parameters than its form needs.
    return index < member.parameters.size() ? member.parameters[index].type : std::string("any");
  };
  const std::string result = " -> " + (member.results.empty() ? "nil" : member.results[0].type);
  // For indexing, the first parameter is the key and the page's own name stands for the object.
  // The binary operators below take both operands from the parameters instead.
  if (member.name == "__index") return page.name + "[" + operand(0) + "]" + result;
  if (member.name == "__newindex") return page.name + "[" + operand(0) + "] = " + operand(1);
  if (member.name == "__len") return "#" + page.name + result;
  if (member.name == "__unm") return "-" + page.name + result;
  static const std::map<std::string, std::string> symbols = {{"__add", " + "}, {"__sub", " - "}, {"__mul", " * "},
                                                             {"__div", " / "}, {"__mod", " % "}, {"__eq", " == "},
                                                             {"__lt", " < "},  {"__le", " <= "}, {"__concat", " .. "}};
  const auto symbol = symbols.find(member.name);
  // A metamethod without a symbol, such as __call, gives an empty string, and LineOf then writes
  // it like an ordinary method.
  return symbol == symbols.end() ? "" : operand(0) + symbol->second + operand(1) + result;
}

std::string LineOf(const Page& page, const PageMember& member) {
  if (const std::string line = OperatorLine(page, member); !line.empty()) return line;
  // For an enumerator, `type` holds its number as text, which gives lines like "Engine.Axis.Y =
  // 1".
  if (page.isEnumeration) return page.name + "." + member.name + " = " + member.type;
  if (member.kind == PageMember::Kind::Field) {
    return page.name + "." + member.name + ": " + member.type + IndexNote(member.type) +
           (member.isReadOnly ? ", read only" : "") + (member.isStatic ? ", static" : "");
  }
  const bool isConstructor = member.kind == PageMember::Kind::Constructor;
  std::string line = page.name;
  if (!isConstructor) line += (member.isStatic ? "." : ":") + member.name;
  line += "(";
  for (const PageParameter& parameter : member.parameters) {
    if (!line.ends_with('(')) line += ", ";
    // The question mark is left out when there is a default, since the default already shows that
    // the argument is optional: "count?: integer", but "count: integer = 1".
    line += parameter.name + (parameter.isOptional && parameter.defaultValue.empty() ? "?: " : ": ") + parameter.type;
    if (!parameter.defaultValue.empty()) line += " = " + parameter.defaultValue;
  }
  // No comma is needed before the dots, because PageOf gives variadic members no parameters.
  line += member.isVariadic ? "...)" : ")";
  if (isConstructor) return line;
  for (const PageParameter& result : member.results) {
    // The addresses tell the first result from the later ones, so the loop must go by reference. A
    // result may read " -> boolean, distance: number".
    line += (&result == &member.results.front() ? " -> " : ", ") + (result.name.empty() ? "" : result.name + ": ") +
            result.type + IndexNote(result.type);
  }
  return line;
}

}  // namespace

std::string PlainText(const Pages& pages) {
  std::string text;
  for (const Page& page : pages.all) {
    text += page.name;
    for (const std::string& base : page.bases) text += (&base == &page.bases.front() ? " : " : ", ") + base;
    text += "\n";
    AddComment(text, page.comment, "    ");
    for (const PageMember& member : page.members) {
      text += "  " + LineOf(page, member) + "\n";
      AddComment(text, member.comment, "      ");
    }
  }
  return text;
}

}  // namespace Reference
