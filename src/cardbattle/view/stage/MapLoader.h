#pragma once

#include <memory>

#include "cardbattle/view/ShownThing.h"
#include "engine/values/Value.h"

namespace CardView {

// The map and the fog of the battle types that have their own. The others are fought where the scripts have put them.
class MapLoader {
 public:
  void LoadMap(EnumRPGBattleType type, const Engine::Table& parameters, Node& parent);
  void Release();

 private:
  void InitFog(const Engine::Table& parameters);
  void UnInitFog();

  Ref<Node> m_map;
  std::string m_path;
  std::shared_ptr<void> m_load;  // the one whose map is still wanted
  bool m_hasSetFog = false;
};

}  // namespace CardView
