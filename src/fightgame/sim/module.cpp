/*
 * Passes one registry through seven describing functions, so that a caller outside needs a single
 * call for the types of the simulation.
 */
#include "fightgame/sim/module.h"

#include "engine/values/TypeInfo.h"

namespace MavoGame {

// Each stands in the *Descriptions.cpp of its folder.
void DescribeStageRecords(Engine::ClassRegistry& registry);
void DescribeFightMap(Engine::ClassRegistry& registry);
void DescribeCreatures(Engine::ClassRegistry& registry);
void DescribeFightSkills(Engine::ClassRegistry& registry);
void DescribeFightAis(Engine::ClassRegistry& registry);
void DescribeWaves(Engine::ClassRegistry& registry);
void DescribeFrameMessages(Engine::ClassRegistry& registry);

}  // namespace MavoGame

// The functions are declared above by hand and not in a header, so a new one needs both a
// declaration there and a call here.
void DescribeFightSimulation(Engine::ClassRegistry& registry) {
  MavoGame::DescribeStageRecords(registry);
  MavoGame::DescribeFightMap(registry);
  MavoGame::DescribeCreatures(registry);
  MavoGame::DescribeFightSkills(registry);
  MavoGame::DescribeFightAis(registry);
  MavoGame::DescribeWaves(registry);
  MavoGame::DescribeFrameMessages(registry);
}
