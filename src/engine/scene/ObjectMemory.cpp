/*
 * Gives each engine object an id and a slot, and puts off freeing the destroyed ones. The
 * constructor takes a slot whose generation is the id, which is what a Ref compares. End empties
 * the slot and queues the object; FreeEnded deletes what is queued, and only the destructor
 * releases the slot for reuse.
 */
#include "engine/scene/ObjectMemory.h"

#include <cstdlib>
#include <utility>

#include "engine/device/Log.h"
#include "engine/device/Work.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// Never freed: references in statics may be read while the program ends.
struct Memory {
  std::vector<ObjectSlot> slots;
  std::vector<uint32_t> freeSlots;
  std::vector<Object*> ended;
  uint32_t lastId = 0;
};
Memory& TheMemory() {
  static Memory& memory = *new Memory;
  return memory;
}

void CheckThread() {
#ifdef DEBUG_CHECKS
  if (!IsMainThread()) {
    Log::Error("An engine object was made or destroyed outside the main thread");
    std::abort();
  }
#endif
}

}  // namespace

void ThrowEmptyRef() {
  throw NullReference("An object reference is not set, or its object was destroyed.");
}

Object::Object() {
  CheckThread();
  Memory& memory = TheMemory();
  // When the counter wraps round it skips 0, which stands for an empty reference.
  if (++memory.lastId == 0) ++memory.lastId;
  // Ids above 2147483647 turn negative here; Ref and FindById cast them back to unsigned before
  // comparing.
  m_id = static_cast<int32_t>(memory.lastId);
  m_slot = ObjectMemory::TakeSlot(this, memory.lastId);
}

Object::~Object() {
  ObjectMemory::GiveBackSlot(m_slot);
}

uint32_t ObjectMemory::TakeSlot(Object* object, uint32_t generation) {
  Memory& memory = TheMemory();
  uint32_t slot;
  if (memory.freeSlots.empty()) {
    slot = static_cast<uint32_t>(memory.slots.size());
    memory.slots.emplace_back();
    // Growing the vector can move its storage, so the pointer that Ref reads through must be
    // renewed.
    g_objectSlots = memory.slots.data();
  } else {
    slot = memory.freeSlots.back();
    memory.freeSlots.pop_back();
  }
  memory.slots[slot] = {object, generation};
  return slot;
}

void ObjectMemory::GiveBackSlot(uint32_t slot) {
  Memory& memory = TheMemory();
  memory.slots[slot] = {};
  memory.freeSlots.push_back(slot);
}

void ObjectMemory::End(Object& object) {
  CheckThread();
  if (object.m_destroyed) return;
  // Set before AtDestruction, so that a nested End on the same object returns at once and it is
  // queued only once.
  object.m_destroyed = true;
  object.AtDestruction();
  // The slot stays taken until the memory is freed, so that a Ref made during the object's destruction reads null.
  TheMemory().slots[object.m_slot] = {};
  TheMemory().ended.push_back(&object);
}

bool ObjectMemory::HasEnded() {
  return !TheMemory().ended.empty();
}

void ObjectMemory::FreeEnded() {
  // The list is emptied before the first delete, so an object ended by a destructor goes into the
  // new list and waits for the next call.
  for (Object* object : std::exchange(TheMemory().ended, {})) delete object;
}

Object* ObjectMemory::FindById(int32_t id) {
  // Emptied slots have generation 0, so without this check the id 0 would match one of them.
  if (id == 0) return nullptr;
  for (const ObjectSlot& slot : TheMemory().slots) {
    if (slot.generation == static_cast<uint32_t>(id)) return slot.object;
  }
  return nullptr;
}

std::vector<Object*> ObjectMemory::All() {
  std::vector<Object*> all;
  for (const ObjectSlot& slot : TheMemory().slots) {
    if (slot.object) all.push_back(slot.object);
  }
  return all;
}

}  // namespace Engine
