#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace Engine {

// The slots behind Ref, and destroyed objects, whose memory lives on until the end of the frame.
class ObjectMemory {
 public:
  // Every Ref reads null from here on.
  static void End(Object& object);
  static bool HasEnded();
  // Frees all objects destroyed so far. None of their methods may still be running.
  static void FreeEnded();

  static Object* FindById(int32_t id);
  static std::vector<Object*> All();  // the living objects, for tests and reports

 private:
  friend class Object;
  static uint32_t TakeSlot(Object* object, uint32_t generation);
  static void GiveBackSlot(uint32_t slot);
};

}  // namespace Engine
