/*
 * Turns each message of the scripts into one call on the figures or on the path of the chapter.
 * The figures find their roots when the component is created, but the path exists only after
 * Action_SceneResourceLoaded, and messages about it are refused until then. A refusal travels as
 * an ArgumentError up to Hear, which logs it. Closing the scene ends the listening and releases
 * both.
 */
#include "cardbattle/view/chapters/RPGSelectChapterManager.h"

#include "base/runtime/Debuger.h"
#include "cardbattle/view/MessageFields.h"
#include "engine/values/Error.h"
#include "engine/values/Value.h"
#include "ui/root/paths/Children.h"

void RPGSelectChapterManager::OnEnabled() {
  // Being enabled a second time must not subscribe twice, or each message would be performed
  // twice.
  m_listener.RemoveAll();
  m_listener.Add("RPGSelectChapter:allAction", {this, &RPGSelectChapterManager::Hear});
}

void RPGSelectChapterManager::OnFrame() {
  // Without a path the scene is not ready or already closed, so nobody cheers.
  if (m_path) m_figures.CheerWhenDue();
}

void RPGSelectChapterManager::Hear(Engine::Table message) {
  try {
    Perform(CardView::MessageFields(message));
  } catch (const Engine::ArgumentError& error) {
    Debuger::LogError(std::string("RPGSelectChapter:allAction: ") + error.what());
  }
}

void RPGSelectChapterManager::Perform(const CardView::MessageFields& fields) {
  // A type without a case, such as 10 or 19, has no effect.
  switch (fields.Int("type")) {
    case Action_SceneResourceLoaded:
      // If the constructor throws because the map lacks a part, the assignment does not happen and
      // m_path stays as it was.
      m_path = std::make_unique<CardView::ChapterPath>(GetNode(), fields.Int("chapter_id"));
      return;
    case Action_LoadHero:
      return m_figures.LoadHero(fields);
    case Action_SetHeroAction:
      return m_figures.SetHeroAction(fields);
    case Action_SetHeroPos:
      return m_figures.SetHeroPos(fields);
    case Action_MoveHeroToTargetPos:
      return m_figures.MoveHeroToTargetPos(fields);
    case Action_LoadMonster:
      return m_figures.LoadMonster(fields);
    case Action_SetMonsterPos:
      return m_figures.SetMonsterPos(fields);
    case Action_SetMonsterAction:
      return m_figures.SetMonsterAction(fields);
    case Action_RemoveMonster:
      return m_figures.RemoveMonster(fields);
    case Action_SetPassAllHeroAndMonsterState:
      // This removes the figures alone. The path stays and messages are still heard, so figures
      // can be loaded again.
      return m_figures.Unload();
    case Action_OpenNodeBehavior:
      return Path().ShowOpenedNode(fields);
    case Action_UnopenNodeBehavior:
      return Path().ShowUnopenedNode(fields);
    case Action_RoadBehavior:
      return Path().ShowRoad(fields);
    case Action_BossInfoItemBehavior:
      return Path().ShowBossItem(fields);
    case Action_ScaleStars:
      return Path().ScaleStar(fields);
    case Action_SetEffPos:
      return m_figures.SetEffPos(fields);
    case Action_LoadEff:
      return m_figures.LoadEff(fields);
    case Action_CloseScene:
      return CloseScene();
    case Action_UpdateBossInfoItem:
      return Path().UpdateBossItem(fields);
    case Action_Reward:
      return Path().ShowReward(fields);
    case Action_Bubble:
      return ShowBubble(fields);
  }
}

CardView::ChapterPath& RPGSelectChapterManager::Path() {
  if (!m_path) throw Engine::ArgumentError("no chapter has been found yet");
  return *m_path;
}

void RPGSelectChapterManager::ShowBubble(const CardView::MessageFields& fields) {
  Engine::Node* bubble = GetNode().Find("model_root/bubble_root");
  if (!bubble) return;
  // The position is asked for before the bubble is switched on, so an unknown node leaves it
  // unchanged. Hiding it needs no path.
  if (fields.Bool("isShow")) bubble->SetPosition(Path().PositionOfNode(fields.Int("nodeIndex")));
  bubble->SetActive(fields.Bool("isShow"));
}

void RPGSelectChapterManager::CloseScene() {
  // The map is destroyed before the path unloads the assets that it uses. Moving m_path out leaves
  // it null, which stops the cheering and makes a second close skip the path.
  m_listener.RemoveAll();
  m_figures.Unload();
  if (Engine::Node* maps = GetNode().Find("scene_root")) UiRoot::DestroyChildrenNow(*maps);
  if (const auto path = std::move(m_path)) path->Unload();
}
