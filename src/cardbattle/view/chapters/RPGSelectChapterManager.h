#pragma once

#include "cardbattle/view/BusSubscriptions.h"
#include "cardbattle/view/chapters/ChapterFigures.h"
#include "cardbattle/view/chapters/ChapterPath.h"
#include "engine/scene/Component.h"

// Shows the map on which the player picks a stage of a chapter. It decides nothing: the scripts put the map below its
// "scene_root" and send "RPGSelectChapter:allAction" with a JSON text, whose "type" says what to load, show or move.
// It listens from being enabled until the scripts close the scene.
class RPGSelectChapterManager final : public Engine::Component {
 public:
  enum Action : int32_t {
    Action_SceneResourceLoaded = 1,
    Action_LoadHero = 2,
    Action_SetHeroAction = 3,
    Action_SetHeroPos = 4,
    Action_MoveHeroToTargetPos = 5,
    Action_LoadMonster = 6,
    Action_SetMonsterPos = 7,
    Action_SetMonsterAction = 8,
    Action_RemoveMonster = 9,
    Action_SetPassAllHeroAndMonsterState = 11,
    Action_OpenNodeBehavior = 12,
    Action_UnopenNodeBehavior = 13,
    Action_RoadBehavior = 14,
    Action_BossInfoItemBehavior = 15,
    Action_ScaleStars = 16,
    Action_SetEffPos = 17,
    Action_LoadEff = 18,
    Action_CloseScene = 20,
    Action_UpdateBossInfoItem = 21,
    Action_Reward = 22,
    Action_Bubble = 23
  };

  static void Describe(Engine::TypeInfo<RPGSelectChapterManager>& type);

  void OnCreated() override { m_figures.FindRoots(GetNode()); }
  void OnEnabled() override;
  void OnFrame() override;
  void OnDestroyed() override { m_listener.RemoveAll(); }

 private:
  void Hear(Engine::Table message);
  void Perform(const CardView::MessageFields& fields);
  CardView::ChapterPath& Path();
  void ShowBubble(const CardView::MessageFields& fields);
  void CloseScene();

  CardView::BusSubscriptions m_listener;
  std::unique_ptr<CardView::ChapterPath> m_path;
  CardView::ChapterFigures m_figures;
};
