#include "worldmap/module.h"

#include "engine/render/Renderer.h"
#include "engine/values/TypeInfo.h"
#include "worldmap/looks/GlobalColor.h"
#include "worldmap/looks/URPBaseCamera.h"

void GlobalColor::Describe(Engine::TypeInfo<GlobalColor>& type) {
  type.Method<&SetGlobalColor>("SetGlobalColor")
      .Method<&SetGlobalColorDefault>("SetGlobalColorDefault")
      .Method<&TweenGlobalColor>("TweenGlobalColor")
      .Method<&TweenGlobalColorDark>("TweenGlobalColorDark")
      .Method<&TweenGlobalColorDefault>("TweenGlobalColorDefault");
  type.Method<&TweenSingleColor>("TweenSingleColor").Defaults(nullptr);
  type.Method<&TweenSingleLight>("TweenSingleLight").Defaults(nullptr);
  type.Method<&TweenSingleDefault>("TweenSingleDefault").Defaults(nullptr);
  type.Method<&TweenSingleCampColor>("TweenSingleCampColor").Defaults(nullptr);
  type.Method<&TweenSingleCampLight>("TweenSingleCampLight").Defaults(nullptr);
  type.Method<&TweenSingleCampDefault>("TweenSingleCampDefault").Defaults(nullptr);
}

void URPBaseCamera::Describe(Engine::TypeInfo<URPBaseCamera>& type) {
  type.Base<Engine::Component>()
      .Method<&GetInstance>("GetInstance")
      .Method<&URPBaseCamera::GetCamera>("GetCamera")
      .Method<&AddOverlayCamera>("AddOverlayCamera")
      .Method<&RemoveOverlayCamera>("RemoveOverlayCamera")
      .Method<&UpdateOverlayCamera>("UpdateOverlayCamera")
      .Method<&SetCameraRenderType>("SetCameraRenderType")
      .Method<&CheckCameraDestroyed>("CheckCameraDestroyed");
}

void DescribeWorldLooks(Engine::ClassRegistry& registry) {
  registry.Add<GlobalColor>();
  registry.Add<URPBaseCamera>();
}
