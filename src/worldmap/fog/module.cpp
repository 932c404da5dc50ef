#include "worldmap/module.h"

#include "core/json/JSONObject.h"
#include "engine/values/Fields.h"
#include "worldmap/fog/WorldMapFogState.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

void WorldMapFogState::Describe(TypeInfo<WorldMapFogState>& type) {
  using S = WorldMapFogState;
  DescribeFields<&S::WidthCellNum, &S::HeightCellNum, &S::GridWidthPixel, &S::GridHeightPixel, &S::TextureWidth,
                 &S::TextureHeight>(type);
  type.Property<&S::Instance>("Instance")
      .State<&S::FogDisplayType>("FogDisplayType")
      .Method<&S::Reset>("Reset")
      .Method<&S::SetBufferVisible>("SetBufferVisible")
      .Method<&S::GetBufferVisible>("GetBufferVisible")
      .Method<&S::IsValidFogXY>("IsValidFogXY")
      .Method<&S::FogXy2BufferXy>("FogXy2BufferXy")
      .Method<&S::GetFogIsClearByXy>("GetFogIsClearByXy")
      .Method<&S::SetBufferByMapIndex>("SetBufferByMapIndex")
      .Method<&S::GetProvinceData>("GetProvinceData")
      .Method<&S::GetInnerAreaData>("GetInnerAreaData")
      .Method<&S::SetProvinceVisible>("SetProvinceVisible")
      .Method<&S::SetInnerAreaVisible>("SetInnerAreaVisible")
      .Method<&S::GetFogTypeList>("GetFogTypeList");
}

void DescribeWorldFog(Engine::ClassRegistry& registry) {
  registry.Add<WorldMapFogState::EnumFogSide>();
  registry.Add<WorldMapFogState>();
}
