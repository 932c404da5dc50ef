#pragma once

#include <string>
#include <string_view>

namespace Engine {

class ClassInfo;
class Node;
class Object;

// Nodes and components by their path in a template: "list/item", "list/item[2]" for the second of that name, "." for
// the template's own root. A component is named by its node's path; "icon#2" is the second of its class there.
Object* FollowPath(Node& root, std::string_view path, const ClassInfo& wanted);
// Empty for an object that is not in the tree.
std::string PathOf(const Node& root, Object& object, const ClassInfo& wanted);

}  // namespace Engine
