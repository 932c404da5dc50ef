/*
 * Registers the classes behind the world map's looks with the engine's type system. Each Describe
 * fills the TypeInfo of one class with its base, fields, properties and methods, and
 * DescribeWorldLooks adds the classes to the registry it is given. The registry entry and the
 * Describe belong together, so a new class needs both. DayNightCycle gets a description but no
 * entry of its own; here it serves as the base of the two day and night controllers.
 */
#include "worldmap/module.h"

#include <string>

#include "engine/render/Renderer.h"
#include "engine/values/Fields.h"
#include "worldmap/looks/DayNightController.h"
#include "worldmap/looks/GlobalColor.h"
#include "worldmap/looks/ShaderGlobalColorCtl.h"
#include "worldmap/looks/URPBaseCamera.h"

void GlobalColor::Describe(Engine::TypeInfo<GlobalColor>& type) {
  // DescribeFields takes bare pointers and no name text, whereas the properties and methods below
  // are each given their name as a string.
  Engine::DescribeFields<&GlobalTweenDuration, &SingleTweenDuration, &DarkColor, &DefaultColor, &SingleLightColor,
                         &SingleDefaultColor>(type);
  // The three SkillState values are handed out through lambdas, each read building a new
  // std::string, so a caller can't change the constant through it.
  type.Property<[] { return std::string(SkillStateDarkCof); }>("SkillStateDarkCof");
  type.Property<[] { return std::string(SkillStateLightCof); }>("SkillStateLightCof");
  type.Property<[] { return std::string(SkillStateRimColor); }>("SkillStateRimColor");
  type.Property<&CampColor>("CampColor").Property<&CampDefaultColor>("CampDefaultColor");
  type.Method<&SetGlobalColor>("SetGlobalColor")
      .Method<&SetGlobalColorDefault>("SetGlobalColorDefault")
      .Method<&TweenGlobalColor>("TweenGlobalColor")
      .Method<&TweenGlobalColorDark>("TweenGlobalColorDark")
      .Method<&TweenGlobalColorDefault>("TweenGlobalColorDefault");
  // From here on the tweens of single objects carry a default of nullptr; the global ones above
  // have none.
  type.Method<&TweenSingleColor>("TweenSingleColor").Defaults(nullptr);
  type.Method<&TweenSingleLight>("TweenSingleLight").Defaults(nullptr);
  type.Method<&TweenSingleDefault>("TweenSingleDefault").Defaults(nullptr);
  type.Method<&TweenSingleCampColor>("TweenSingleCampColor").Defaults(nullptr);
  type.Method<&TweenSingleCampLight>("TweenSingleCampLight").Defaults(nullptr);
  type.Method<&TweenSingleCampDefault>("TweenSingleCampDefault").Defaults(nullptr);
}

void URPBaseCamera::Describe(Engine::TypeInfo<URPBaseCamera>& type) {
  // GetCamera is the one method here that needs an object. A pointer to such a member must be
  // written with its class name, even inside the class, while the static functions do without.
  type.Base<Engine::Component>()
      .Method<&GetInstance>("GetInstance")
      .Method<&URPBaseCamera::GetCamera>("GetCamera")
      .Method<&AddOverlayCamera>("AddOverlayCamera")
      .Method<&RemoveOverlayCamera>("RemoveOverlayCamera")
      .Method<&UpdateOverlayCamera>("UpdateOverlayCamera")
      .Method<&SetCameraRenderType>("SetCameraRenderType")
      .Method<&CheckCameraDestroyed>("CheckCameraDestroyed");
}

void ShaderGlobalColorCtl::Describe(Engine::TypeInfo<ShaderGlobalColorCtl>& type) {
  using C = ShaderGlobalColorCtl;
  type.Base<Engine::Component>().Method<&C::InitGlobalColorConfig>("InitGlobalColorConfig");
  Engine::DescribeFields<&C::m_camera, &C::m_fov_min, &C::m_fov_max, &C::m_fov_min_color, &C::m_fov_max_color>(type);
}

void WorldMap::DayNightCycle::Describe(Engine::TypeInfo<DayNightCycle>& type) {
  using C = DayNightCycle;
  type.Base<Engine::Component>()
      .State<&C::secondsInFullDay>("secondsInFullDay")
      .Method<&C::UpdateCycle>("UpdateCycle")
      .Method<&C::UpdateFX>("UpdateFX");
  Engine::DescribeFields<&C::updateDayRateInSeconds, &C::updateAllDayRateInSeconds, &C::updateNightRateInSeconds,
                         &C::currentTimeOfDay, &C::flag, &C::ambientDayColor, &C::ambientNightColor, &C::fogDayColor,
                         &C::fogNightColor, &C::goDayColor, &C::goNightColor>(type);
}

void DayNightController::Describe(Engine::TypeInfo<DayNightController>& type) {
  using C = DayNightController;
  // Only the direct base is named; Engine::Component follows from the description of
  // DayNightCycle.
  type.Base<DayNightCycle>();
  Engine::DescribeFields<&C::sun, &C::fillLight, &C::dayColor, &C::nightColor, &C::fillDayColor, &C::fillNightColor,
                         &C::maxIntensity, &C::minIntensity, &C::maxFillIntensity, &C::minFillIntensity>(type);
}

void DayNightControllerBaked::Describe(Engine::TypeInfo<DayNightControllerBaked>& type) {
  // It adds no members of its own, so what it offers comes from DayNightCycle.
  type.Base<DayNightCycle>();
}

void DescribeWorldLooks(Engine::ClassRegistry& registry) {
  registry.Add<GlobalColor>();
  registry.Add<URPBaseCamera>();
  registry.Add<ShaderGlobalColorCtl>();
  registry.Add<DayNightController>();
  registry.Add<DayNightControllerBaked>();
}
