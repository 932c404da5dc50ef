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
  // What has ended so far. No method of these objects may be running any more.
  static void FreeEnded();

  static Object* FindById(int32_t id);
  static std::vector<Object*> All();  // that live, for tests and reports

 private:
  friend class Object;
  static uint32_t TakeSlot(Object* object, uint32_t generation);
  static void GiveBackSlot(uint32_t slot);
};

}  // namespace Engine
