#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {
struct Type;
}  // namespace Engine

namespace Reference {

// A C++ type as scripts meet it, written as the Lua language server reads it: "integer", "Engine.Node", "string[]". A
// list goes in as a table and comes back as an object, so the two directions differ.
std::string GivenType(const Engine::Type& type);
std::string ReturnedType(const Engine::Type& type);
// A callback's type with the names that C++ gives its arguments; the others are named after their types.
std::string CallbackType(const Engine::Type& type, const std::vector<std::string>& names);

// A name for a parameter that has none in C++: "node" for an Engine.Node.
std::string NameAfterType(const Engine::Type& type);
// A name that Lua takes: a reserved word gets an underscore.
std::string LuaName(std::string name);
bool IsLuaName(std::string_view name);

}  // namespace Reference
