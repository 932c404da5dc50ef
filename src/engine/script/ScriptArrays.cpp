/*
 * Builds a Lua table from C++ values in the state that the receiving function belongs to.
 */
#include "engine/script/ScriptArrays.h"

#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Error.h"

Engine::ScriptTable Engine::MakeArrayFor(const ScriptFunction& receiver, std::span<const Value> items) {
  if (!receiver) throw NullReference("There is no script function to make an array for.");
  const ScriptTable array = receiver.Anchor()->state->Load("return {}", "array")().Get<ScriptTable>();
  // Lua counts from 1, so items[0] goes to key 1.
  for (size_t index = 0; index < items.size(); ++index) array.Set(static_cast<int64_t>(index) + 1, items[index]);
  return array;
}
