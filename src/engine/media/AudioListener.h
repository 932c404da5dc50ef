#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// The ears of the player: sounds in the scene are heard from its node. One is enabled at a time; with several of them
// the first one counts.
class AudioListener final : public Component {
 public:
  static void Describe(TypeInfo<AudioListener>& type);
  static const AudioListener* Current();  // the one that counts, or null

  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace Engine
