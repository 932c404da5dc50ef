/*
 * Starts and stops the twinkling of single objects and paints their colour once a frame.
 * SetGridTwinkle gathers an object's renderers and files them in m_twinkles under the object's id,
 * by which ClearTwink finds them again. OnFrame passes the shared curve and the real time to
 * PaintAll, which gets the colours to the materials through a callback. mUpdateTwinkleReady lets
 * frames without work return early.
 */
#include "worldmap/fog/FogNearTwinkle.h"

#include "engine/device/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"
#include "worldmap/fog/WorldMapFog.h"

namespace {

using TwinklingRenderers = std::vector<Engine::Ref<Engine::Renderer>>;

TwinklingRenderers RenderersToTwinkle(const Engine::Node& object) {
  // A renderer on the object itself wins; those below it are looked up only when it has none.
  if (auto* own = object.Get<Engine::Renderer>()) return {own};
  const std::vector<Engine::Renderer*> below = object.GetAllBelow<Engine::Renderer>();
  return {below.begin(), below.end()};
}

void SetTwinkleValue(const TwinklingRenderers& renderers, Engine::PropertyKey property, Engine::Vector4 value) {
  for (Engine::Renderer* renderer : renderers) {
    if (Engine::Material* material = renderer ? renderer->OwnMaterial() : nullptr) material->SetVector(property, value);
  }
}

}  // namespace

void FogNearTwinkle::SetGridTwinkle(const std::vector<Engine::Ref<Engine::Node>>& objects, int32_t type,
                                    const Floats& beginTimes, const Floats& offsetXs, const Floats& offsetYs,
                                    bool isTwinkle) {
  if (objects.empty()) return;
  // Stopping doesn't read these lists, so they may be of any length then.
  if (isTwinkle) WorldMap::RequireEntries(objects.size(), beginTimes, offsetXs, offsetYs);
  // Set for a stop too, so that OnFrame calls PaintAll at least once more afterwards.
  mUpdateTwinkleReady = true;
  if (!isTwinkle) {
    for (Engine::Node* object : objects) ClearTwink(object);
    return;
  }
  const std::optional<TwinColor> colours = GetTwinkColor(type);
  // A type without colours starts nothing and leaves running twinkles as they are.
  if (!colours) return;
  for (size_t i = 0; i < objects.size(); ++i) {
    if (!objects[i]) continue;
    const TwinklingRenderers renderers = RenderersToTwinkle(*objects[i]);
    SetTwinkleValue(renderers, "_FlashOffset", {offsetXs[i], offsetYs[i], 0, 0});
    m_twinkles.Start(objects[i]->Id(), {objects[i], renderers, beginTimes[i], *colours});
  }
}

void FogNearTwinkle::ClearTwink(Engine::Node* object) {
  if (object) m_twinkles.Stop(object->Id());
}

std::optional<TwinColor> FogNearTwinkle::GetTwinkColor(int32_t type) const {
  return WorldMap::ColoursOfTwinkle(WorldMapFog::FogTwinkleColorList, type);
}

void FogNearTwinkle::OnFrame() {
  if (!mUpdateTwinkleReady) return;
  const auto paint = [](const TwinkTransStruct& twinkle, Engine::Colour colour) {
    static const Engine::PropertyKey kColour("_Color");
    // The object may be gone since its twinkle was started; the result tells PaintAll whether
    // there was something to paint.
    if (!twinkle.trans) return false;
    SetTwinkleValue(twinkle.renderers, kColour, {colour.r, colour.g, colour.b, colour.a});
    return true;
  };
  m_twinkles.PaintAll(WorldMapFog::FogTwinkleCurve.get(), Engine::Clock::RealTime(), WorldMapFog::NoTwinkleColor,
                      paint);
  mUpdateTwinkleReady = m_twinkles.IsAnyRunning();
}
