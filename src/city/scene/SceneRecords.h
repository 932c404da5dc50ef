#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// Values that the author of a scene leaves on its nodes for the scripts.

// Which baked light a thing of the scene has.
struct LightmapInfo {
  int32_t lightmapIndex = 0;
  Engine::Vector4 lightmapOffset;  // scale and offset

  static void Describe(Engine::TypeInfo<LightmapInfo>& type);
};

// Keeps for scripts which baked light its node has.
class LightData final : public Engine::Component {
 public:
  LightmapInfo info;

  static void Describe(Engine::TypeInfo<LightData>& type);
};

// Keeps for scripts which map its node belongs to.
class MapObjDataManager final : public Engine::Component {
 public:
  std::string MapName;
  int32_t CellCount = 400;

  static void Describe(Engine::TypeInfo<MapObjDataManager>& type);
};
