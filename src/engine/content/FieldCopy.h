#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace Engine {

// The objects that are being copied together, each with its copy. A reference from one of them to another becomes a
// reference between the copies.
class CopiedObjects {
 public:
  struct Pair {
    const Object* original;
    Object* copy;
    Object* outer;  // the object's copy in an enclosing copy operation, if any
  };

  CopiedObjects() = default;
  ~CopiedObjects();
  CopiedObjects(const CopiedObjects&) = delete;
  CopiedObjects& operator=(const CopiedObjects&) = delete;

  void Add(const Object& original, Object& copy);
  // The copy of an original, else the object itself.
  Object* Follow(Object* object) const;
  // In the order of adding.
  const std::vector<Pair>& Pairs() const { return m_pairs; }

 private:
  std::vector<Pair> m_pairs;
};

// Gives `to` the stored fields of `from`, an object of the same class: lists and records as copies of their own,
// references remapped. What is not stored stays as the constructor made it.
void CopyFields(const Object& from, Object& to, const CopiedObjects& copied);

}  // namespace Engine
