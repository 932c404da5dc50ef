/*
 * Turns the reference pages into Lua definition text, one string per folder, for a language
 * server. Each page becomes a class annotation with its instance fields and operators, then its
 * methods in a block of their own. A global page also gets a table for the static members, with
 * its constructors as overloads of that table. The text depends on order: annotations bind to the
 * statement right below them, and the overloads of a name must be neighbours in page.members to
 * become one function.
 */
#include "app/reference/DefinitionFiles.h"

#include <algorithm>
#include <set>
#include <vector>

#include "app/reference/ScriptTypes.h"
#include "engine/values/Text.h"

namespace Reference {
namespace {

// Each line break gets a new "--- ", so that no line of a longer comment falls out of the Lua
// comment. An empty comment gives no line at all.
std::string CommentLines(const std::string& comment) {
  return comment.empty() ? "" : "--- " + Engine::Replace(comment, "\n", "\n--- ") + "\n";
}

// An annotation such as ---@field ends with its line, so line breaks become spaces. The space in
// front parts the comment from what is written before it.
std::string OneLine(const std::string& comment) {
  return comment.empty() ? "" : " " + Engine::Replace(comment, "\n", " ");
}

// What stands for any object. Scripts use the members of the real one, which an editor cannot know.
std::string Declared(const std::string& type) {
  return type == "Engine.Component" || type == "Engine.Object" ? type + "|any" : type;
}

// Nil is added only where the callers write no "?" behind the name, which already allows it. The
// brackets keep "|nil" from being read as part of a function's result: (fun(a: integer):
// string)|nil.
std::string Declared(const PageParameter& parameter) {
  std::string type = parameter.type;
  if (parameter.takesNumber) type += "|integer";
  if (!parameter.takesNil || parameter.isOptional) return type;
  return (type.starts_with("fun(") ? "(" + type + ")" : type) + "|nil";
}

std::string FieldName(const std::string& name) {
  return IsLuaName(name) ? name : "[\"" + name + "\"]";
}

// The type of a function, for overloads.
std::string FunctionType(const PageMember& member, const std::string& self, const std::string& result) {
  std::string text = "fun(" + (self.empty() ? "" : "self: " + self);
  for (const PageParameter& parameter : member.parameters) {
    // A bracket at the end means that nothing is listed yet, neither self nor a parameter, so no
    // comma is due.
    if (!text.ends_with('(')) text += ", ";
    text += parameter.name + (parameter.isOptional ? "?: " : ": ") + Declared(parameter);
  }
  if (member.isVariadic) text += text.ends_with('(') ? "..." : ", ...";
  text += ")";
  // A given result replaces those of the member. DefinitionOf passes the page's name for
  // constructors, so that calling the class yields an object.
  if (!result.empty()) return text + ": " + result;
  for (const PageParameter& returned : member.results)
    text += (&returned == &member.results.front() ? ": " : ", ") + Declared(returned.type);
  return text;
}

// The overloads of one name become one function.
std::string FunctionOf(const std::vector<const PageMember*>& overloads, const std::string& table,
                       const std::string& self) {
  // The first overload gives the signature that is written out, so the list must not be empty. The
  // others follow as ---@overload lines.
  const PageMember& first = *overloads.front();
  std::vector<std::string> comments;
  for (const PageMember* overload : overloads) {
    // Overloads that share a comment show it once.
    if (!overload->comment.empty() && std::ranges::find(comments, overload->comment) == comments.end())
      comments.push_back(overload->comment);
  }
  std::string text = CommentLines(Engine::Join(comments, "\n\n"));
  std::string names;
  for (const PageParameter& parameter : first.parameters) {
    text += "---@param " + parameter.name + (parameter.isOptional ? "? " : " ") + Declared(parameter);
    if (!parameter.defaultValue.empty() && parameter.defaultValue != "nil")
      text += " " + parameter.defaultValue + " by default";
    text += "\n";
    names += (names.empty() ? "" : ", ") + parameter.name;
  }
  if (first.isVariadic) names += names.empty() ? "..." : ", ...";
  for (const PageParameter& result : first.results) {
    text += "---@return " + Declared(result.type) + (result.name.empty() ? "" : " " + result.name);
    if (result.type.starts_with("Engine.List<")) text += " # the index begins at 0";
    if (result.type.ends_with("[]")) text += " # the index begins at 1";
    text += "\n";
  }
  for (const PageMember* other : overloads) {
    if (other != &first) text += "---@overload " + FunctionType(*other, self, "") + "\n";
  }
  // The colon declares self implicitly. The form with brackets, for names that Lua can't write
  // after a dot, has no colon, so self goes in front of the other parameters there.
  if (IsLuaName(first.name))
    return text + "function " + table + (self.empty() ? "." : ":") + first.name + "(" + names + ") end\n\n";
  if (!self.empty()) names = names.empty() ? "self" : "self, " + names;
  return text + table + "[\"" + first.name + "\"] = function(" + names + ") end\n\n";
}

// Collects neighbours of the same name and writes them as one function when the name changes.
// Names that begin with "__" are left to OperatorsOf.
std::string FunctionsOf(const Page& page, bool isStatic, const std::string& table) {
  std::string text;
  std::vector<const PageMember*> overloads;
  const auto flush = [&] {
    if (!overloads.empty()) text += FunctionOf(overloads, table, isStatic ? "" : page.name);
    overloads.clear();
  };
  for (const PageMember& member : page.members) {
    if (member.kind != PageMember::Kind::Method || member.isStatic != isStatic || member.name.starts_with("__"))
      continue;
    if (!overloads.empty() && overloads.front()->name != member.name) flush();
    overloads.push_back(&member);
  }
  // No other name follows the last group, so it is written here.
  flush();
  return text;
}

std::string FieldsOf(const Page& page, bool isStatic) {
  std::string text;
  for (const PageMember& member : page.members) {
    if (member.kind != PageMember::Kind::Field || member.isStatic != isStatic) continue;
    // A member of an enumeration has the enumeration as its type. Its own type text moves into the
    // description, in front of the comment.
    const std::string type = page.isEnumeration ? page.name : Declared(member.type);
    text += "---@field " + FieldName(member.name) + " " + type;
    if (page.isEnumeration) text += " " + member.type + (member.comment.empty() ? "" : ":");
    text += OneLine(member.comment) + "\n";
  }
  return text;
}

// The operators that the language server knows.
std::string OperatorsOf(const Page& page) {
  std::string text;
  for (const PageMember& member : page.members) {
    static const std::set<std::string> known = {"__add", "__sub", "__mul",    "__div",
                                                "__unm", "__mod", "__concat", "__len"};
    if (!known.contains(member.name) || member.results.empty() || member.isVariadic) continue;
    if (!member.parameters.empty() && member.parameters[0].type != page.name) continue;  // 2 * vector
    // The second parameter is the right operand: __add with (T, number) becomes "add(number): T",
    // while __unm with T alone becomes "unm: T".
    const std::string operand = member.parameters.size() > 1 ? "(" + member.parameters[1].type + ")" : "";
    text += "---@operator " + member.name.substr(2) + operand + ": " + member.results[0].type + "\n";
  }
  return text;
}

std::string DefinitionOf(const Page& page) {
  // The table of the class has a type of its own, apart from that of its objects, so that static
  // members are not offered on objects.
  const std::string classType = page.name + ".class";
  std::string name = page.name, bases, classBases;
  if (page.name == "Engine.List") name = "Engine.List<T>", bases = " : { [integer]: T }";
  if (page.name == "Engine.Dictionary") name = "Engine.Dictionary<K, V>", bases = " : { [K]: V }";
  if (page.name == "Engine.Event") name = "Engine.Event<F>";
  if (page.isEnumeration) bases = " : Engine.EnumMember";
  // A preset base, such as that of an enumeration, stays in front of the page's own bases.
  for (const std::string& base : page.bases) {
    bases += (bases.empty() ? " : " : ", ") + base;
    classBases += (classBases.empty() ? " : " : ", ") + base + ".class";
  }
  if (classBases.empty()) classBases = page.isEnumeration ? "" : " : Engine.ClassInfo";

  std::string text =
      CommentLines(page.comment) + "---@class " + name + bases + "\n" + FieldsOf(page, false) + OperatorsOf(page);
  // The block follows the class annotation without an empty line, so that the annotation binds to
  // the local table that receives the methods.
  const std::string methods = FunctionsOf(page, false, "object");
  // A block, because a function can have only 200 locals.
  text += methods.empty() ? "\n" : "do local object = {}\n\n" + methods + "end\n\n";

  if (!page.isGlobal) return text;

  text += CommentLines(page.comment) + "---@class " + classType + classBases + "\n" + FieldsOf(page, true);
  for (const PageMember& member : page.members) {
    if (member.kind == PageMember::Kind::Constructor)
      text += "---@overload " + FunctionType(member, "", page.name) + "\n";
  }
  if (page.isEnumeration) text += "---@overload fun(member: integer|string): " + page.name + "\n";
  return text + page.name + " = {}\n\n" + FunctionsOf(page, true, page.name);
}

}  // namespace

std::map<std::string, std::string> DefinitionFiles(const Pages& pages) {
  std::map<std::string, std::string> files;
  std::set<std::string> tables;  // those that only hold classes
  std::set<std::string> classes;
  // The names are complete before the first page is split below, so the order of the pages doesn't
  // matter.
  for (const Page& page : pages.all) classes.insert(page.name);
  for (const Page& page : pages.all) {
    if (page.name.find('<') != page.name.npos) continue;
    // The folder "ui/layout" gives "ui_layout.lua".
    std::string& text = files[(page.folder.empty() ? "others" : Engine::Replace(page.folder, "/", "_")) + ".lua"];
    if (text.empty()) text = "---@meta\n\n";
    text += DefinitionOf(page);
    // For "Engine.Ui.Node" this looks at "Engine" and "Engine.Ui". A prefix that is a class itself
    // is left out, since a page stands for it.
    for (size_t dot = page.name.find('.'); dot != page.name.npos; dot = page.name.find('.', dot + 1)) {
      if (!classes.contains(page.name.substr(0, dot))) tables.insert(page.name.substr(0, dot));
    }
  }
  std::string& namespaces = files["namespaces.lua"] = "---@meta\n\n";
  // The set is sorted, which puts "Engine" before "Engine.Ui", whose assignment needs it.
  for (const std::string& table : tables) namespaces += table + " = {}\n";
  return files;
}

}  // namespace Reference
