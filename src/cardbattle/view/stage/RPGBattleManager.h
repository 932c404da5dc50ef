#pragma once

#include <memory>
#include <string>

#include "cardbattle/view/BusSubscriptions.h"
#include "cardbattle/view/effects/BuffPictures.h"
#include "cardbattle/view/stage/BattleDriver.h"
#include "cardbattle/view/stage/BattleScreen.h"
#include "cardbattle/view/stage/MapLoader.h"
#include "cardbattle/view/stage/UnitBinder.h"
#include "engine/scene/Component.h"

class RPGBattleMapCtl;

// Puts a card battle on the screen; it sits on the root of the battle's scene, and serves one battle after the other.
//
// The scripts drive it by the messages of the plugin "RPGBattle" (BattleActions.cpp), in this order: "action_load_map",
// "action_set_card_trans", "action_init_battle", "action_main_view_open", "action_start_battle", and after they have
// heard "action_finish_battle", "action_release". The simulation reaches it through BattleOnScreen. However a battle is
// watched, it goes the same way as a hidden one.
class RPGBattleManager final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleManager>& type);
  static RPGBattleManager* Instance();

  static inline bool OpenFrame60 = false, OpenBloom = false;
  static inline bool OpenEffect = true;  // off: an effect gives way to its default one, if it has any
  static void InitPerfOption();
  void SetByPerfOption();

  Engine::Ref<RPGBattleMapCtl> rpg_battle_map_control;
  Engine::Ref<Engine::Camera> scene_camera;

  CardView::BattleDriver driver;
  CardView::UnitBinder units;
  CardView::BattleScreen screen;
  CardView::BuffPictures pictures;

  LogicBattleManager* GetBattle() const { return m_battle.get(); }  // from the set-up to the release
  bool IsTest() const;
  Engine::Camera* HudCamera() const;

  // -- The actions. They run inside driver.Run, and all but the first three need a battle.
  void LoadMap(const Engine::Table& parameters);
  void InitBattle(const std::string& input);
  void Release();
  void OpenMainView(Engine::Node& mainView);
  void StartBattle();
  void PauseGame();
  void RestartGame();
  void SkipBattle();
  void GiveUp(EnumRPGBattleResult result);  // Quit or ChallengeAgain
  void ShowBattleEnd();
  void SetInGuide(bool inGuide);

  // -- For the simulation and the views
  void WaveEnd(bool is_last_wave);
  void BattleEnd();
  void InitCountDown();
  static void UpdateCountDown(float left_time);
  void SetTimeScale(float time_scale);  // the engine's, until the battle's end
  static void SetTimeScale();           // the battle takes the engine's
  static void HideFocusMask();          // unless somebody is still in focus

  // -- For the units of the current waves
  void ForEachView(const CharacterList& characters, const std::function<void(RPGBattleCharacter&)>& action) const;
  void SetAllCharacterPlaySpeed(float speed);
  void FadeInAllHudAndStatusBar(bool unscaled_time);
  void FadeOutAllHudAndStatusBar(bool unscaled_time);
  void PlayShow(bool is_player);
  void SetDark(bool dark);  // with the map; a unit that winds up its ultimate stays lit

  void OnCreated() override;
  void OnFrame() override;
  void OnPaused(bool paused) override;
  void OnDestroyed() override { Retire(); }

 private:
  void ListenToActions();
  void Retire();  // leaves the bus and releases its battle
  void SetCanvasCamera();
  void LoadTestPanel();
  void SetUpBattle(const std::string& input);
  void ReleaseBattle();
  void ShowCurWaveInfo();
  Engine::Routine WaitMainViewReady();
  void Run(Engine::Routine routine);

  CardView::BusSubscriptions m_listeners;
  CardView::MapLoader m_map;
  std::shared_ptr<LogicBattleManager> m_battle;  // owns nothing: it lets late callbacks see the release
  Engine::Ref<Engine::Camera> m_ui_camera;
  Engine::Ref<Engine::Node> m_testPanel;
  bool m_isStartAsked = false, m_hasSetTimeScale = false, m_isInGuide = false;
};
