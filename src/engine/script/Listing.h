#pragma once

#include <string>
#include <vector>

namespace Engine {

class ClassInfo;
class ClassRegistry;

// Everything that scripts may reach, a line for each class and member, in the order of the classes' names:
//
//   Desk : Engine.Component
//   Desk.number: int32
//   Desk:Find(text, out int32) -> bool
//   Desk.Area(int32, int32 = 5) -> int32
std::vector<std::string> ListMembers(const ClassRegistry& registry);

}  // namespace Engine
