/*
 * Registers the fight view's classes with the registry by calling one describing function after
 * another. The functions are declared here by hand instead of through headers, so a new group
 * needs both a declaration and a call below, and a definition that differs from its declaration is
 * noticed only when the program is linked.
 */
#include "fightgame/view/module.h"

namespace MavoGame {

// Each stands in a *Descriptions.cpp of its folder.
void DescribeFightWidgets(Engine::ClassRegistry& registry);
void DescribeFightPanels(Engine::ClassRegistry& registry);
void DescribeFightScreens(Engine::ClassRegistry& registry);
void DescribeFightRichText(Engine::ClassRegistry& registry);
void DescribeFightViews(Engine::ClassRegistry& registry);
void DescribeFightActors(Engine::ClassRegistry& registry);
void DescribeFightField(Engine::ClassRegistry& registry);
void DescribeFightCamera(Engine::ClassRegistry& registry);
void DescribeFightHeads(Engine::ClassRegistry& registry);
void DescribeFightControls(Engine::ClassRegistry& registry);
void DescribeFightTips(Engine::ClassRegistry& registry);

}  // namespace MavoGame

// Stands outside the namespace, as module.h declares it, which is why each call names MavoGame.
void DescribeFightView(Engine::ClassRegistry& registry) {
  MavoGame::DescribeFightWidgets(registry);
  MavoGame::DescribeFightPanels(registry);
  MavoGame::DescribeFightScreens(registry);
  MavoGame::DescribeFightRichText(registry);
  MavoGame::DescribeFightViews(registry);
  MavoGame::DescribeFightActors(registry);
  MavoGame::DescribeFightField(registry);
  MavoGame::DescribeFightCamera(registry);
  MavoGame::DescribeFightHeads(registry);
  MavoGame::DescribeFightControls(registry);
  MavoGame::DescribeFightTips(registry);
}
