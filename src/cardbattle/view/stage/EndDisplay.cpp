/*
 * Leads from the end of a battle to the message that hands its result to the scripts, in timed
 * steps. PlanEnd settles the waits, the sound and the mask from the battle's state before the
 * first wait, and ShowBattleEnd then works through that plan. The battle is watched through a weak
 * pointer, which doesn't keep it alive, so the pointer is tested again where a message may have
 * ended it.
 */
#include "cardbattle/view/stage/EndDisplay.h"

#include "assets/audio/SoundManager.h"
#include "cardbattle/view/WatchedBattle.h"
#include "core/bus/MsgManager.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"

namespace CardView {
namespace {

// What the display of one ending does. A wait that is not set doesn't even cost a frame.
struct EndPlan {
  std::optional<float> beforeClose, beforeSound;
  const char* sound = nullptr;
  float beforeResult = 0;
  bool opensMask = false;
};

// How long the result is shown, and how long the scripts then wait for it.
std::pair<fp, fp> EndTimesOf(EnumRPGBattleResult result, bool isWin) {
  using enum EnumRPGBattleResult;
  const RPGBattleMapData& times = MapConfig();
  // A skipped battle borrows the times of its real outcome.
  if (result == Skip) result = isWin ? Win : Defeated;
  if (result == Win) return {times.battle_end_win_show_time, times.battle_end_win_wait_time};
  if (result == Defeated) return {times.battle_end_defeated_show_time, times.battle_end_defeated_wait_time};
  if (result == Quit) return {times.battle_end_quit_show_time, times.battle_end_quit_wait_time};
  if (result == TimeOut) return {times.battle_end_time_out_show_time, times.battle_end_time_out_wait_time};
  return {};
}

// A won arena battle that was skipped, with the result Skip, gets 0 before the close, 0 before the
// sound and 0.6 seconds before the result, whatever the configured times are.
EndPlan PlanEnd(const LogicBattleManager& battle) {
  using enum EnumRPGBattleType;
  const auto [show, wait] = EndTimesOf(battle.m_result_type, battle.m_is_win);
  const bool isHunt = battle.m_battle_type == AllianceHunt;
  const bool isHurried = battle.m_skip_battle && (battle.m_battle_type == Arena || battle.m_battle_type == Expedition);
  EndPlan plan;
  if (isHurried || battle.play_win_anim) plan.beforeClose = isHurried ? 0 : show.AsFloat();
  plan.opensMask = battle.m_is_win && !battle.m_is_record && !isHunt;
  if (plan.opensMask) {
    const bool isSkip = battle.m_result_type == EnumRPGBattleResult::Skip;
    plan.beforeSound = isSkip ? 0 : MapConfig().delay_show_victory_animation_after_win_action.AsFloat();
  }
  // Quitting an alliance hunt is silent.
  if (!isHunt || battle.m_result_type != EnumRPGBattleResult::Quit) {
    plan.sound = battle.m_is_win ? "snd_RPG_battle_win" : "RPG_Lose";
  }
  plan.beforeResult = isHurried ? 0.6f : wait.AsFloat();
  return plan;
}

void SendResult(const LogicBattleManager& battle) {
  const std::string record = battle.m_result_record ? Engine::ToJson(*battle.m_result_record) : "";
  MsgManager::BroadcastToLua("RPGBattle:action_finish_battle", record);
}

}  // namespace

Engine::Routine ShowBattleEnd(std::weak_ptr<LogicBattleManager> watched) {
  LogicBattleManager& battle = *watched.lock();
  // Another try needs no farewell: the record goes out at once, without the close message, the
  // sound or the waits.
  if (battle.m_result_type == EnumRPGBattleResult::ChallengeAgain) co_return SendResult(battle);

  const EndPlan plan = PlanEnd(battle);
  if (plan.beforeClose) co_await Engine::Seconds(*plan.beforeClose);
  MsgManager::BroadcastToLua("HeroBattleMain:action_close", "");
  if (plan.beforeSound) co_await Engine::Seconds(*plan.beforeSound);
  // The scripts may have released the battle on the close message, and then the reference must not
  // be used any more.
  if (watched.expired()) co_return;
  if (plan.sound) SoundManager::Play(plan.sound, true);
  co_await Engine::Seconds(plan.beforeResult);
  battle.m_skip_battle = false;
  if (plan.opensMask) MsgManager::BroadcastToLua("MaskMain:action_open", "");
  if (!watched.expired()) SendResult(battle);
}

}  // namespace CardView
