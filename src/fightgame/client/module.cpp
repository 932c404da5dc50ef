#include "fightgame/client/module.h"

namespace MavoGame {

// Each stands in a *Descriptions.cpp of its folder.
void DescribeClientEntry(Engine::ClassRegistry& registry);
void DescribeStageStatics(Engine::ClassRegistry& registry);
void DescribeClientStory(Engine::ClassRegistry& registry);

}  // namespace MavoGame

void DescribeFightClient(Engine::ClassRegistry& registry) {
  MavoGame::DescribeClientEntry(registry);
  MavoGame::DescribeStageStatics(registry);
  MavoGame::DescribeClientStory(registry);
}
