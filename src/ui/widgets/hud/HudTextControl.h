#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class KitHudText;
}

// Gives a node the floating texts of the older kit, for the scripts.
class HudTextControl final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<HudTextControl>& type);

  static inline Engine::Ref<Engine::KitHudText> hudText;  // of the last set-up
  static inline std::string m_hudtextroot_path = "prefab/ui/hudtextprefab/HudTextRoot";

  // Does nothing when there is a "HudTextRoot" at or below the parent already. `sortingId` is the panel's sorting
  // layer.
  static void InitHudText(Engine::Node* parent, Engine::Vector2 textOffset, bool needPanel, int32_t sortingId);
};
