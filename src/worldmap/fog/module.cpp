/*
 * Makes the world map's fog classes known to the engine's type system, so that their fields and
 * methods can be reached by name. Each Describe fills in the TypeInfo of its own class: the base,
 * if it names one, then fields and methods. DescribeWorldFog enters the classes in the registry
 * and ties the patch asset to its loader. Nothing here draws or changes fog. A method's registered
 * name is a string beside its pointer, so renaming the method in C++ leaves the name that callers
 * look up as it was.
 */
#include "worldmap/module.h"

#include "core/json/JSONObject.h"
#include "engine/content/AssetKinds.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "engine/values/Curve.h"
#include "engine/values/Fields.h"
#include "worldmap/fog/FogExploreRange.h"
#include "worldmap/fog/FogNearTwinkle.h"
#include "worldmap/fog/LegaoPatchManager.h"
#include "worldmap/fog/RhombusGridFog.h"
#include "worldmap/fog/WorldMapFog.h"
#include "worldmap/fog/WorldMapFogNew.h"
#include "worldmap/fog/WorldMapFogState.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

// SetCell and Buffer are left out, so code that goes through the type info changes fog by pixel,
// map index or area instead.
void WorldMapFogState::Describe(TypeInfo<WorldMapFogState>& type) {
  using S = WorldMapFogState;
  // These are static constants, not members of an object. The texture sizes follow from the
  // others: 340 * 2 = 680 pixels wide and 160 * 2 = 320 high.
  DescribeFields<&S::WidthCellNum, &S::HeightCellNum, &S::GridWidthPixel, &S::GridHeightPixel, &S::TextureWidth,
                 &S::TextureHeight>(type);
  // Instance is a static function in C++ but is registered as a property, so by name it is read
  // like a value, not called.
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

void TwinColor::Describe(TypeInfo<TwinColor>& type) {
  // Registers construction without arguments; the other Describe functions here list no
  // constructor.
  type.Constructor<>();
  DescribeFields<&TwinColor::start_color, &TwinColor::end_color, &TwinColor::speed>(type);
}

void WorldMapFog::Describe(TypeInfo<WorldMapFog>& type) {
  using F = WorldMapFog;
  using S = WorldMapFogState;
  type.Base<Engine::Component>();
  // The grid and texture sizes are the constants of WorldMapFogState, listed a second time under
  // WorldMapFog. Both names lead to the same values, so a change of the grid is made once, in the
  // state.
  DescribeFields<&F::curve, &F::color_list, &F::no_twinkle_color, &F::FogTwinkleCurve, &F::FogTwinkleColorList,
                 &F::NoTwinkleColor, &S::WidthCellNum, &S::HeightCellNum, &S::GridWidthPixel, &S::GridHeightPixel,
                 &S::TextureWidth, &S::TextureHeight>(type);
  // A pointer to a method carries no default arguments in C++, so false and -1 have to be stated
  // here for calls through the type info. If the defaults in the declaration change, these must
  // change with them.
  type.Method<&F::SetRectVisible>("SetRectVisible").Defaults(false, -1);
  type.Method<&F::SetGridXYListVisible>("SetGridXYListVisible").Defaults(false, -1);
  type.Method<&F::Reset>("Reset")
      .Method<&F::SetProvinceVisible>("SetProvinceVisible")
      .Method<&F::SetInnerAreaVisible>("SetInnerAreaVisible")
      .Method<&F::SetGridXYListTwinkle>("SetGridXYListTwinkle")
      .Method<&F::SetGridXYRangeTwinkle>("SetGridXYRangeTwinkle")
      .Method<&F::ClearTwink>("ClearTwink")
      .Method<&F::GetTwinkColor>("GetTwinkColor");
}

void FogNearTwinkle::Describe(TypeInfo<FogNearTwinkle>& type) {
  type.Base<Engine::Component>()
      .Method<&FogNearTwinkle::SetGridTwinkle>("SetGridTwinkle")
      .Method<&FogNearTwinkle::ClearTwink>("ClearTwink")
      .Method<&FogNearTwinkle::GetTwinkColor>("GetTwinkColor")
      .Method<&FogNearTwinkle::Reset>("Reset");
}

// SetGridXYListVisible is overloaded, and a bare pointer to it would be ambiguous. Pick names the
// signature that is meant. Both overloads go under one name and differ in their number of
// arguments, four or three, so a further overload needs its own Pick line.
void FogExploreRange::Describe(TypeInfo<FogExploreRange>& type) {
  using F = FogExploreRange;
  using List = const Integers&;
  type.Base<Engine::Component>();
  DescribeFields<&F::PixelScale, &F::TextureWidth, &F::TextureHeight, &F::TextureSize>(type);
  type.Method<Engine::Pick<void(int32_t, int32_t, List, List)>(&F::SetGridXYListVisible)>("SetGridXYListVisible")
      .Method<Engine::Pick<void(int32_t, List, List)>(&F::SetGridXYListVisible)>("SetGridXYListVisible")
      .Method<&F::Reset>("Reset");
}

void RhombusGridFog::Describe(TypeInfo<RhombusGridFog>& type) {
  type.Base<Engine::Component>().Method<&RhombusGridFog::Reset>("Reset");
  // The same pair of defaults as for the list methods of WorldMapFog, stated again because each
  // registration holds its own.
  type.Method<&RhombusGridFog::SetGridXYListVisible>("SetGridXYListVisible").Defaults(false, -1);
}

void LegaoData::Describe(TypeInfo<LegaoData>& type) {
  DescribeFields<&LegaoData::type, &LegaoData::rotate, &LegaoData::min>(type);
}

void LegaoPattern::Describe(TypeInfo<LegaoPattern>& type) {
  using P = LegaoPattern;
  DescribeFields<&P::name, &P::datas, &P::isMirror, &P::targetWidth, &P::mirrorTarget>(type);
}

void LegaoPatch::Describe(TypeInfo<LegaoPatch>& type) {
  using P = LegaoPatch;
  // DescribeFields is given the members without strings, unlike Field and Method, which take the
  // name as an argument.
  DescribeFields<&P::type, &P::relativeIndex, &P::relativeOffset, &P::relativeDir>(type);
}

void LegaoPatchInfo::Describe(TypeInfo<LegaoPatchInfo>& type) {
  DescribeFields<&LegaoPatchInfo::condition, &LegaoPatchInfo::result, &LegaoPatchInfo::patchs>(type);
}

// The only class described here that derives from Asset: it is content to be loaded, not a
// component of a node, hence the loader that DescribeWorldFog registers for it.
void LegaoPatchManager::Describe(TypeInfo<LegaoPatchManager>& type) {
  type.Base<Engine::Asset>().Field<&LegaoPatchManager::patchInfos>("patchInfos");
}

void WorldMapFogNew::Describe(TypeInfo<WorldMapFogNew>& type) {
  using F = WorldMapFogNew;
  type.Base<Engine::Component>();
  DescribeFields<&F::baseMap, &F::EdgeMaskList, &F::MainCityOutsideMaskList, &F::legaoPatchManager, &F::startX,
                 &F::startY, &F::endX, &F::endY, &F::openid, &F::needAdd, &F::list_x, &F::list_y, &F::unlockSpeed,
                 &F::helpText>(type);
  type.Method<&F::SetGridXYListVisible>("SetGridXYListVisible")
      .Method<&F::Reset>("Reset")
      .Method<&F::SetEdgeMask>("SetEdgeMask")
      .Method<&F::CheckCurColor>("CheckCurColor")
      .Method<&F::SetBuildSpriteOrderProtrude>("SetBuildSpriteOrderProtrude")
      .Method<&F::DisProtrudeAllTmpDic>("DisProtrudeAllTmpDic")
      .Method<&F::GetSpriteRenderer>("GetSpriteRenderer");
}

// TwinColor and the Legao data types have a Describe above but aren't added by this function. A
// new component of the fog needs both its Describe and a line here.
void DescribeWorldFog(Engine::ClassRegistry& registry) {
  // The enum is nested in WorldMapFogState but is a type of its own, so it takes its own entry.
  registry.Add<WorldMapFogState::EnumFogSide>();
  registry.Add<WorldMapFogState>();
  registry.Add<WorldMapFog>();
  registry.Add<FogNearTwinkle>();
  registry.Add<FogExploreRange>();
  registry.Add<RhombusGridFog>();
  registry.Add<LegaoPatchManager>();
  registry.Add<WorldMapFogNew>();
  // Links the class, the asset kind "patches" and the function that reads it, so that assets of
  // this kind come out as a LegaoPatchManager.
  Engine::AssetKinds::Add({&Engine::ClassOf<LegaoPatchManager>, "patches", LegaoPatchManager::Load});
}
