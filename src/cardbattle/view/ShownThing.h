#pragma once

#include "cardbattle/sim/BattleView.h"
#include "engine/scene/Ref.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Node;
}

namespace CardView {

using Engine::Node;
using Engine::Ref;
using Engine::Vector3;

// What the simulation's movers carry about: a unit's body or an effect.
class ShownThing : public ShownObject {
 public:
  virtual void SetPosition(Vector3 position) = 0;
};

}  // namespace CardView
