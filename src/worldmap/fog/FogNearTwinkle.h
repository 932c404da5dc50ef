#pragma once

#include <optional>
#include <vector>

#include "engine/scene/Component.h"
#include "worldmap/fog/Twinkles.h"

namespace Engine {
class Renderer;
}

// Makes single objects near the fog twinkle, through the "_Color" of their own materials. The curve and the colours are
// those of the WorldMapFog, which has to be created first.
class FogNearTwinkle final : public Engine::Component {
 public:
  using Floats = std::vector<float>;

  // The offsets become the materials' "_FlashOffset". Missing objects are passed over.
  void SetGridTwinkle(const std::vector<Engine::Ref<Engine::Node>>& objects, int32_t type, const Floats& beginTimes,
                      const Floats& offsetXs, const Floats& offsetYs, bool isTwinkle);
  void ClearTwink(Engine::Node* object);
  std::optional<TwinColor> GetTwinkColor(int32_t type) const;
  void Reset() { m_twinkles.Forget(); }  // the objects keep their last colour

  void OnFrame() override;

  static void Describe(Engine::TypeInfo<FogNearTwinkle>& type);

 private:
  struct TwinkTransStruct {
    Engine::Ref<Engine::Node> trans;
    std::vector<Engine::Ref<Engine::Renderer>> renderers;
    float begin_time;
    TwinColor colors;
  };

  WorldMap::Twinkles<TwinkTransStruct> m_twinkles;  // by the object's id
  bool mUpdateTwinkleReady = false;
};
