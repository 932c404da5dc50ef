// The messages of the plugin "RPGBattle". An action reads all its parameters before it changes anything.

#include "base/runtime/Debuger.h"
#include "cardbattle/sim/data/BattleInput.h"
#include "cardbattle/view/MessageFields.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/stage/EndDisplay.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"
#include "engine/values/Value.h"

using CardView::MessageFields;

namespace {

using ActionMessage = const Engine::Table&;

// What an action needs before it may run. Perform tests it when the action's turn comes, not when
// the message arrives.
enum class ActionNeeds : uint8_t {
  Nothing,
  Battle,  // without one it is dropped
  // What is recorded. It waits for the first wave, because a replay counts frames from there. Who watches a record
  // again can't do it, or the battle would go another way.
  StartedBattle
};

// One row of the table below. The handler is a plain function pointer, so a lambda used as one
// can't capture anything and gets all it needs through its parameters.
struct BattleAction {
  const char* name;
  ActionNeeds needs;
  void (*run)(RPGBattleManager& manager, ActionMessage message);
};

void OpenMainView(RPGBattleManager& manager, ActionMessage message) {
  // The cast gives null for a null object as well as for one of another type, so both end in the
  // error below.
  auto* screen = dynamic_cast<Engine::Node*>(message.Get("main_view_trans").AsObject());
  if (!screen) throw Engine::ArgumentError("\"main_view_trans\" must be a node");
  manager.OpenMainView(*screen);
}

// Like the other recorded actions, this goes through m_player_inputs instead of changing the
// battle directly. The battle isn't tested for null, because Perform has done so.
void SetAutoBattle(RPGBattleManager& manager, ActionMessage message) {
  manager.GetBattle()->m_player_inputs.action_set_auto_battle(MessageFields(message).Bool("is_auto_battle"));
}

void ClickHero(RPGBattleManager& manager, ActionMessage message) {
  // The whole text of the message is the index, not a field in it: "3" clicks hero 3, and text
  // that isn't an integer is an error.
  const std::optional<int32_t> index = Engine::ReadInt32(CardView::TextOf(message));
  if (!index) throw Engine::ArgumentError("the hero's index must be an integer");
  manager.GetBattle()->m_player_inputs.action_hero_click(*index);
}

// Reads the keys in order and stops at the first gap: with "1" and "3" but no "2", only the type
// under "1" is passed on. Without "1" the list is empty and is still passed on.
void ChangePriority(RPGBattleManager& manager, ActionMessage message) {
  const MessageFields fields(message);
  std::vector<EnumCharacterType> types;
  for (const char* key : {"1", "2", "3"}) {
    if (!fields.Has(key)) break;
    types.push_back(static_cast<EnumCharacterType>(fields.Int(key)));
  }
  manager.GetBattle()->m_player_inputs.action_change_priority(types);
}

// Speed decides how many frames fit into a second and is not among the recorded actions, so it may
// be set before the first wave and while a record is watched.
void SetSpeedButton(RPGBattleManager& manager, ActionMessage message) {
  const MessageFields fields(message);
  const int32_t speedUp = fields.Int("speed_up");
  const float timeSpeed = fields.Float("time_speed");
  if (speedUp < 1) throw Engine::ArgumentError("\"speed_up\" must be above 0");  // 0 would stop the battle for good
  LogicBattleManager& battle = *manager.GetBattle();
  if (battle.m_battle_end) return;
  battle.m_time.SetBtnSpeedUp(speedUp);
  battle.m_time.UpdateTimeScale(true);
  battle.m_time.SetHudTimeScale();
  battle.m_time.SetCountDownSpeed(timeSpeed);
}

void SpawnEnemy(RPGBattleManager& manager, ActionMessage message) {
  const auto request = Engine::FromJson<RPGBattleSpawnCharacter>(CardView::TextOf(message));
  manager.GetBattle()->m_player_inputs.action_spawn_character(request);
}

// Makes a handler from a manager's method and fixed arguments, for actions whose message carries
// nothing of use. CallManager<&RPGBattleManager::SetInGuide, true> calls SetInGuide(true).
template <auto Method, auto... Arguments>
void CallManager(RPGBattleManager& manager, ActionMessage) {
  (manager.*Method)(Arguments...);
}

// A new message needs just a row here, as ListenToActions walks the table. Names stand without the
// plugin's prefix. The rows must outlive the listeners, which keep references to them.
constexpr BattleAction kBattleActions[] = {
    {"action_load_map", ActionNeeds::Nothing, [](auto& manager, ActionMessage message) { manager.LoadMap(message); }},
    {"action_set_card_trans", ActionNeeds::Nothing,
     [](auto& manager, ActionMessage message) { manager.units.SetCardTrans(message); }},
    {"action_init_battle", ActionNeeds::Nothing,
     [](auto& manager, ActionMessage message) { manager.InitBattle(CardView::TextOf(message)); }},
    {"action_main_view_open", ActionNeeds::Battle, &OpenMainView},
    {"action_start_battle", ActionNeeds::Battle, &CallManager<&RPGBattleManager::StartBattle>},
    {"action_set_auto_battle", ActionNeeds::StartedBattle, &SetAutoBattle},
    {"action_hero_click", ActionNeeds::StartedBattle, &ClickHero},
    {"action_change_priority", ActionNeeds::StartedBattle, &ChangePriority},
    {"action_set_btn_speed_up", ActionNeeds::Battle, &SetSpeedButton},
    {"action_set_in_guide", ActionNeeds::Nothing, &CallManager<&RPGBattleManager::SetInGuide, true>},
    {"action_set_out_guide", ActionNeeds::Nothing, &CallManager<&RPGBattleManager::SetInGuide, false>},
    {"action_spawn_character", ActionNeeds::StartedBattle, &SpawnEnemy},
    {"action_pause_game", ActionNeeds::Battle, &CallManager<&RPGBattleManager::PauseGame>},
    {"action_restart_game", ActionNeeds::Battle, &CallManager<&RPGBattleManager::RestartGame>},
    {"action_skip_battle", ActionNeeds::Battle, &CallManager<&RPGBattleManager::SkipBattle>},
    {"action_end_battle", ActionNeeds::Battle, &CallManager<&RPGBattleManager::GiveUp, EnumRPGBattleResult::Quit>},
    {"action_challenge_again", ActionNeeds::Battle,
     &CallManager<&RPGBattleManager::GiveUp, EnumRPGBattleResult::ChallengeAgain>},
    {"action_show_battle_end", ActionNeeds::Battle, &CallManager<&RPGBattleManager::ShowBattleEnd>},
    {"action_release", ActionNeeds::Nothing, &CallManager<&RPGBattleManager::Release>},
    {"action_close", ActionNeeds::Nothing,
     [](RPGBattleManager&, ActionMessage) {}},  // scripts send it; nothing is left to do
};

void Perform(RPGBattleManager& manager, const BattleAction& action, ActionMessage message) {
  // The action may have waited in the driver's queue while an earlier one replaced or released the
  // manager.
  if (RPGBattleManager::Instance() != &manager) return;
  if (action.needs != ActionNeeds::Nothing && !manager.GetBattle()) return;
  if (action.needs == ActionNeeds::StartedBattle && manager.GetBattle()->m_is_record) return;
  // The message is captured by value, because the driver may keep this function until the first
  // wave starts, long after Perform has returned.
  const auto run = [&manager, &action, message] {
    // Errors are caught here so that the log names the action. Exceptions of other types pass
    // through to the caller.
    try {
      action.run(manager, message);
    } catch (const Engine::Error& error) {
      Debuger::LogError(Engine::Format("RPGBattle:{0}: {1}", action.name, error.what()));
    }
  };
  // A waiting action reads its parameters only when it runs, so a bad one is logged at the start
  // of the first wave and not when it was sent.
  action.needs == ActionNeeds::StartedBattle ? manager.driver.RunOnceStarted(run) : run();
}

}  // namespace

// The message "RPGBattle:action_pause_game" reaches the row "action_pause_game" in two steps: the
// listener hands it to the driver, and Perform runs once nothing else is working on the battle.
// The inner function holds its own copy of the message, since it may run after the broadcast is
// over.
void RPGBattleManager::ListenToActions() {
  for (const BattleAction& action : kBattleActions) {
    const auto hear = [this, &action](Engine::Table message) {
      driver.Run([this, &action, message] { Perform(*this, action, message); });
    };
    m_listeners.Add(std::string("RPGBattle:") + action.name, {this, hear});
  }
}
