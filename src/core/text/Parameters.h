#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Value.h"

namespace Engine {
class Node;
}

// Names of nodes and goods carry parameters in square brackets: "item[7][3]".
std::string AddParam(const Engine::Value& value);  // "[7]"; "" for null
// "[7][3]", a bracket for each value.
std::string AddParamList(const std::vector<Engine::Value>& values);
// The parameters of a name: "item[7][3]" gives "7" and "3". The last one is repeated for each character after its
// bracket: "[12][34]ok" gives 12, 34, 34, 34. Scripts count on it.
std::vector<std::string> GetParamList(std::string_view text);
// Takes all from the first opening to the last closing bracket out of the node's name.
void RemoveParamList(Engine::Node* node);
std::string WithoutParamList(std::string name);

// The first parameter of a name such as "item[7][3]", as a number; 0 when it is none.
int64_t GetIapInstantIdByItemName(std::string_view name);
// The second parameter of a name such as "item[7][3]", as a number; 0 when it is none.
int64_t GetIapProjectIdByItemName(std::string_view name);
