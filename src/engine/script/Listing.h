#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class ClassInfo;
class ClassRegistry;
struct FieldInfo;
struct MethodInfo;

// Everything that scripts may reach, a line for each class and member: first the classes, then the enumerations, each
// in the order of their names.
//
//   Desk : Engine.Component
//   Desk.number: int32
//   Desk:Find(text, out int32) -> bool
//   Desk.Area(int32, int32 = 5) -> int32
std::vector<std::string> ListMembers(const ClassRegistry& registry);

// Searches the reference, a text that the build makes of the registry and of the comments in the C++ sources:
//
//   Desk : Engine.Component
//       What the class is for.
//     Desk:Find(name: string, number: integer = 0) -> boolean
//         What the method does.
//
// The name of a class, with or without its namespace, gives its section; any other word gives the members that have it
// in their line or their comment. Upper and lower case are the same.
std::vector<std::string> FindInReference(std::string_view reference, std::string_view word);

// What a class adds to its bases, as far as scripts see it.
std::vector<const FieldInfo*> ListedFields(const ClassInfo& info);
std::vector<const MethodInfo*> ListedMethods(const ClassInfo& info);

}  // namespace Engine
