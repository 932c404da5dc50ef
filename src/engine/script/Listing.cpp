/*
 * Writes the registered classes and enumerations as lines of text, and searches a reference text
 * for a word. ListMembers() sorts the types and lets AddClass() write each class, whose lines are
 * put together from NameOf(), ParametersOf() and LineOf(). ListedFields() and ListedMethods()
 * decide which members appear, leaving out hidden ones and those a base already has.
 * FindInReference() uses none of this: it works on the layout of the text alone, where the
 * indentation tells classes, members and comments apart.
 */
#include "engine/script/Listing.h"

#include <algorithm>

#include "engine/values/ClassInfo.h"
#include "engine/values/Conversion.h"
#include "engine/values/Names.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

// Calls itself for the parts of containers: a dictionary from 4-byte signed integers to lists of
// 8-byte unsigned ones gives {int32: uint64[]}. The size is in bytes, hence the factor 8.
std::string NameOf(const Type& type) {
  switch (type.kind) {
    case Type::Kind::Integer:
      return (type.isSigned ? "int" : "uint") + std::to_string(type.size * 8);
    case Type::Kind::Float:
      return type.size == 8 ? "double" : "float";
    case Type::Kind::Enumeration:
      return std::string(type.enumInfo().FullName());
    case Type::Kind::Object:
    case Type::Kind::Record:
      return type.classInfo ? std::string(type.classInfo().FullName()) : "record";
    case Type::Kind::List:
      return type.element ? NameOf(*type.element) + "[]" : "list";
    case Type::Kind::Dictionary:
      return "{" + NameOf(*type.key) + ": " + NameOf(*type.element) + "}";
    default:
      return type.takesNumber ? "flag" : KindName(type.kind);
  }
}

std::string ParametersOf(const MethodInfo& method) {
  if (method.isRaw) return "(...)";
  std::string text = "(";
  // Defaults belong to the last parameters. With three parameters and one default this is 2, so
  // the third parameter takes defaults[0]. There must not be more defaults than parameters, or the
  // unsigned difference wraps around.
  const size_t firstDefault = method.parameters.size() - method.defaults.size();
  for (size_t i = 0; i < method.parameters.size(); ++i) {
    const ParameterInfo& parameter = method.parameters[i];
    text += std::string(i ? ", " : "") + (parameter.isOut ? "out " : "") + NameOf(*parameter.type);
    if (parameter.isOptional || (method.allowsNil && parameter.type->isOwner)) text += "?";
    if (i >= firstDefault) {
      const Value& value = method.defaults[i - firstDefault];
      text += " = " + (value.IsNull() ? "nil" : value.Text());
    }
  }
  return text + ")";
}

std::string LineOf(const std::string& owner, const MethodInfo& method) {
  // The separator is the one a Lua call needs: a colon passes the object along, a dot does not.
  std::string line = owner + (method.isStatic ? "." : ":") + method.name + ParametersOf(method);
  if (method.result->kind != Type::Kind::Void) line += " -> " + NameOf(*method.result);
  return line;
}

bool IsInherited(const ClassInfo& info, const FieldInfo& field) {
  return std::ranges::any_of(info.Bases(), [&](const ClassInfo::Base& base) {
    const FieldInfo* own = base.info->FindField(field.name);
    // A field of the same name but another type is new to the class and stays in the list.
    return own && own->type == field.type;
  });
}

bool IsInherited(const ClassInfo& info, const MethodInfo& method) {
  return std::ranges::any_of(info.Bases(), [&](const ClassInfo::Base& base) {
    return std::ranges::any_of(base.info->FindMethods(method.name), [&](const MethodInfo& own) {
      // The name alone does not decide: an overload or an override with a function of its own is
      // listed again, while one that shares the base's function is not.
      return own.operation.function == method.operation.function;
    });
  });
}

void AddClass(std::vector<std::string>& lines, const ClassInfo& info) {
  const std::string name(info.FullName());
  std::string head = name;
  for (const ClassInfo::Base& base : info.Bases()) {
    // The address tells the first base, which follows a colon, from the others, which follow
    // commas.
    head += (&base == &info.Bases().front() ? " : " : ", ") + std::string(base.info->FullName());
  }
  lines.push_back(head);
  for (const MethodInfo& constructor : info.Constructors()) lines.push_back(name + ParametersOf(constructor));
  for (const FieldInfo* field : ListedFields(info)) {
    lines.push_back(name + "." + field->name + ": " + NameOf(*field->type) + (field->isReadOnly ? ", read only" : ""));
  }
  for (const MethodInfo* method : ListedMethods(info)) lines.push_back(LineOf(name, *method));
}

}  // namespace

// The pointers lead into the class's own fields, so they are good no longer than those are.
std::vector<const FieldInfo*> ListedFields(const ClassInfo& info) {
  std::vector<const FieldInfo*> fields;
  for (const FieldInfo& field : info.Fields()) {
    if (!field.isHidden && !IsInherited(info, field)) fields.push_back(&field);
  }
  return fields;
}

std::vector<const MethodInfo*> ListedMethods(const ClassInfo& info) {
  std::vector<const MethodInfo*> methods;
  for (const MethodInfo& method : info.Methods()) {
    if (!method.isHidden && !IsInherited(info, method)) methods.push_back(&method);
  }
  return methods;
}

std::vector<std::string> FindInReference(std::string_view reference, std::string_view word) {
  const std::string wanted = ToLower(word);
  // Both results are gathered in one pass, since a section for the word may come after members
  // that mention it. A section, if there is one, wins at the end.
  std::vector<std::string> sections, members;
  // An entry is a line with the comment below it, which is indented further. Words are looked for in its text as a
  // whole, since a phrase may go on in the next line.
  std::vector<std::string> entry;
  std::string text;
  bool isInSection = false;
  const auto endEntry = [&] {
    // The text is in lower case like the wanted word, but the entry keeps the lines as they were
    // written.
    if (text.find(wanted) != std::string::npos) members.insert(members.end(), entry.begin(), entry.end());
    entry.clear();
    text.clear();
  };
  for (const std::string_view line : Split(reference, "\n")) {
    const bool isClass = !line.empty() && line[0] != ' ';
    // No indentation starts a class and two or three spaces start a member. Four or more continue
    // the entry above, as do empty lines. The entry before has to end here, before this line is
    // added to the next one.
    if (isClass || (line.starts_with("  ") && !line.starts_with("    "))) endEntry();
    if (isClass) {
      // The name ends at the first space, so "Desk : Engine.Component" gives "desk". The answer
      // holds until the next class line, which brings the members and comments between them into
      // the section. Classes that share a short name all match it.
      const std::string name = ToLower(line.substr(0, line.find(' ')));
      isInSection = name == wanted || ShortName(name) == wanted;
    }
    if (isInSection) sections.emplace_back(line);
    entry.emplace_back(line);
    // The space keeps the last word of a line apart from the first of the next, and lets a phrase
    // match across the break.
    text += ToLower(Trim(line)) + " ";
  }
  // No further line follows to end the last entry.
  endEntry();
  return sections.empty() ? members : sections;
}

std::vector<std::string> ListMembers(const ClassRegistry& registry) {
  std::vector<std::string> lines;
  // Sorts a copy of the pointers, as the registry is const and keeps its own order.
  std::vector<const ClassInfo*> classes(registry.Classes().begin(), registry.Classes().end());
  std::ranges::sort(classes, {}, &ClassInfo::FullName);
  for (const ClassInfo* info : classes) AddClass(lines, *info);
  std::vector<const EnumInfo*> enumerations(registry.Enumerations().begin(), registry.Enumerations().end());
  std::ranges::sort(enumerations, {}, &EnumInfo::FullName);
  for (const EnumInfo* info : enumerations) {
    // The members keep the order in which the enumeration holds them; only the enumerations are
    // sorted.
    for (const EnumMember& member : info->Members()) {
      lines.push_back(std::string(info->FullName()) + "." + member.name + " = " + std::to_string(member.number));
    }
  }
  return lines;
}

}  // namespace Engine
