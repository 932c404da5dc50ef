/*
 * Registers the item pool and the border generator as classes whose members are reached by name.
 * DescribeWorldBorders adds both to the registry, and the two Describe functions list the members
 * with their names and default arguments.
 */
#include "worldmap/module.h"

#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "worldmap/borders/AllianceTerritoryBorderGenerator.h"
#include "worldmap/borders/MapItemPool.h"

// The strings are the registered names, so renaming a C++ method leaves them as they were.
void MapItemPool::Describe(Engine::TypeInfo<MapItemPool>& type) {
  using P = MapItemPool;
  // A pointer to a method carries no default arguments, so the two zeros of the declaration are
  // repeated here and must be kept in step with it.
  type.Method<&P::AddItem>("AddItem").Defaults(0, 0);
  type.Constructor<>()
      .Method<&P::Init>("Init")
      .Method<&P::AddTempItem>("AddTempItem")
      .Method<&P::GetParent>("GetParent")
      .Method<&P::SetCanRemove>("SetCanRemove")
      .Method<&P::HasItem>("HasItem")
      .Method<&P::GetItem>("GetItem")
      .Method<&P::JudgeItemNeedForceDrawCall>("JudgeItemNeedForceDrawCall")
      .Method<&P::SetOtherDeactive>("SetOtherDeactive")
      .Method<&P::SetOtherPosition>("SetOtherPosition")
      .Method<&P::ClearAllItem>("ClearAllItem")
      .Method<&P::TransHasDestroyed>("TransHasDestroyed")
      .Method<&P::PoolDeleteCallbackRegister>("PoolDeleteCallbackRegister");
}

void AllianceTerritoryBorderGenerator::Describe(Engine::TypeInfo<AllianceTerritoryBorderGenerator>& type) {
  using G = AllianceTerritoryBorderGenerator;
  type.Base<Engine::Component>();
  Engine::DescribeFields<&G::BlockItemSize, &G::LineItemSize, &G::IsBaseView>(type);
  // Both defaults are null, so the method must cope with null for its last two parameters.
  type.Method<&G::SetIncData>("SetIncData").Defaults(nullptr, nullptr);
  type.State<&G::LineWidth>("LineWidth")
      .Method<&G::SetData>("SetData")
      .Method<&G::SetBuildingData>("SetBuildingData")
      .Method<&G::SetLineWidth>("SetLineWidth")
      .Method<&G::SetActive>("SetActive");
}

void DescribeWorldBorders(Engine::ClassRegistry& registry) {
  registry.Add<MapItemPool>();
  registry.Add<AllianceTerritoryBorderGenerator>();
}
