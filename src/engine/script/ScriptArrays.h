#pragma once

#include <span>

#include "engine/values/Value.h"

namespace Engine {

// A Lua table of the items, from index 1, as an argument for that function: a List would arrive as a list object.
// Throws NullReference when the function is empty or dead.
ScriptTable MakeArrayFor(const ScriptFunction& receiver, std::span<const Value> items);

}  // namespace Engine
