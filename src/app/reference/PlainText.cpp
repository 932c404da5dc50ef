#include "app/reference/PlainText.h"

#include <map>

#include "engine/values/Text.h"

namespace Reference {
namespace {

void AddComment(std::string& text, const std::string& comment, const std::string& indentation) {
  if (comment.empty()) return;
  for (const std::string_view line : Engine::Split(comment, "\n")) {
    if (!line.empty()) text += indentation;
    text.append(line) += "\n";
  }
}

// Authors ask this of each list: the kinds that come back differ.
std::string IndexNote(const std::string& type) {
  if (type.starts_with("Engine.List<")) return " (index from 0)";
  return type.ends_with("[]") ? " (index from 1)" : "";
}

// "Engine.Vector3 + Engine.Vector3 -> Engine.Vector3" for the metamethod "__add"; empty for all other members.
std::string OperatorLine(const PageMember& member) {
  static const std::map<std::string, std::string> symbols = {{"__add", " + "}, {"__sub", " - "}, {"__mul", " * "},
                                                             {"__div", " / "}, {"__mod", " % "}, {"__eq", " == "},
                                                             {"__lt", " < "},  {"__le", " <= "}, {"__concat", " .. "}};
  const auto symbol = symbols.find(member.name);
  if (symbol == symbols.end() || member.parameters.size() != 2 || member.results.empty()) return {};
  return member.parameters[0].type + symbol->second + member.parameters[1].type + " -> " + member.results[0].type;
}

std::string LineOf(const Page& page, const PageMember& member) {
  if (const std::string line = OperatorLine(member); !line.empty()) return line;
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
    line += parameter.name + (parameter.isOptional && parameter.defaultValue.empty() ? "?: " : ": ") + parameter.type;
    if (!parameter.defaultValue.empty()) line += " = " + parameter.defaultValue;
  }
  line += member.isVariadic ? "...)" : ")";
  if (isConstructor) return line;
  for (const PageParameter& result : member.results) {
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
