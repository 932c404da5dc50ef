#pragma once

#include <cstdint>
#include <memory>

#include "base/runtime/Singleton.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Value.h"
#include "fightgame/view/panels/Widget.h"

namespace MavoGame {

// The panel manager: it keeps the modules by their panel, and runs what the screen does when a fight starts and ends
// (FightFlows.cpp). It makes the head bars and the mask itself; the scripts register the other modules, and call Update
// once a frame. Whatever names a panel without a module does nothing.
class LayoutMgr : public ServerSingleton<LayoutMgr> {
 public:
  using OnCreateMoudleDelegate = std::shared_ptr<Widget> (*)();

  LayoutMgr();
  void Init() override;  // listens to the fight's events, whose bus a reload empties
  void Update(float fTime, float fDTime) override;
  void OnReload();  // unloads all panels, and forgets the modules of the scripts

  // Enters the module under its panel. One that is there already is unloaded.
  void Register(std::shared_ptr<Widget> module);
  // Null for a panel without a module, or with one of another class.
  template <class Module = Widget>
  std::shared_ptr<Module> GetLogicModule(LogicModuleIndex index) const {
    const std::shared_ptr<Widget>* module = m_dicGameAllPanel.Find(index);
    return module ? std::dynamic_pointer_cast<Module>(*module) : nullptr;
  }
  // The same, for callers that also run before this manager exists.
  template <class Module = Widget>
  static std::shared_ptr<Module> Find(LogicModuleIndex index) {
    return Instance() ? Instance()->GetLogicModule<Module>(index) : nullptr;
  }

  // Shows the panel, and returns its module; nil when it has none.
  std::shared_ptr<Widget> OpenPanel(LogicModuleIndex index);
  // Hides the panel.
  void ClosePanel(LogicModuleIndex index);
  void CloseAllWidget(LogicModuleIndex index);  // all but that one and eLM_PanelSlg
  // Shows and hides the manager's own panels once. `loaded` hears how many of how many are done.
  void OnLoadFristUI(Engine::Callback<void(int32_t, int32_t)> loaded);

  // The stage calls it when a fight begins.
  void OnStartGame();
  // Opens the panels of the fight.
  void EnterFightGame();
  // Shows the result in place of the fight's controls.
  void OnGameFinish();
  // Goes on after the result: leaves the map, or reveals a new hero.
  void OnFightGameEnd();
  // Plays the talk before a new hero, and reveals him.
  void OnMap5FightOver();
  // Leaves the map after a new hero was revealed.
  void OnMap5GetHero();
  // Only reports how far the player has come.
  void OnMap6FightOver();
  // Has no effect.
  void OnMap3FightOver() {}
  // Plays the cutscene after the last fight, and quits the game ten seconds later.
  void PlayGameEndTimeline();
  // Plays the opening's first cutscene.
  void PlayTimeline1();

  // Has no effect.
  static void ReplaceFont(Engine::Node* /*node*/) {}
  // Has no effect.
  static void ReplaceFontByLocal(Engine::Node* /*node*/) {}
  // Has no effect.
  void OpenMainUIBgm(bool /*bOpen*/) {}

  static void Describe(Engine::TypeInfo<LayoutMgr>& type);

  bool isWinGame = true;  // the outcome of the last fight

 private:
  void OnGameOverEvent(const Engine::Value& payload);
  void OnCommonEvent(const Engine::Value& payload);

  Engine::Dictionary<int32_t, std::shared_ptr<Widget>> m_dicGameAllPanel;
  Engine::Dictionary<int32_t, OnCreateMoudleDelegate> m_dicGameCreateMoudle;
};

}  // namespace MavoGame
