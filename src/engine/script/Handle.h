#pragma once

#include <cstdint>
#include <memory>

#include "engine/values/Type.h"

namespace Engine {

class ScriptClass;

// Where a C++ thing lies that a script holds, and who keeps it there.
struct Place {
  void* address;
  Ref<Object> guard;            // the engine object that it belongs to, if any: the place ends with it
  std::shared_ptr<void> owner;  // of records: keeps the memory
  bool isElement;               // `owner` is the Element that finds it

  Place(void* address = nullptr, Ref<Object> guard = {}, std::shared_ptr<void> owner = {}, bool isElement = false)
      : address(address), guard(guard), owner(std::move(owner)), isElement(isElement) {}

  // Null once the object was destroyed.
  void* Get() const {
    if (guard.WasSet() && !guard.Get()) return nullptr;
    return isElement ? FindElement() : address;
  }

 private:
  void* FindElement() const;
};

// What a container keeps by value. It is looked for each time, so a script may hold it while the container grows; when
// it is gone, it reads as a destroyed object does.
struct Element {
  Place container;
  const Type* type;  // of the container
  Value key;
  void* Find() const;
};

// The block of memory behind each object of ours in a script state.
struct Handle {
  uint64_t mark;
  ScriptClass* scriptClass;
  Place place;
};

// Tells our blocks from those of other libraries; no script can know it.
inline uint64_t g_handleMark = 0;

}  // namespace Engine
