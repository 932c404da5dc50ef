/*
 * Sends funnel events by name through ClientNeighbours, and keeps the device's id and test groups
 * in the preferences. InitUID has to run before GetUID, which reads the copy in memory and not the
 * preferences.
 */
#include "fightgame/client/entry/Stat.h"

#include "engine/device/Preferences.h"
#include "engine/scene/FreshState.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/RandomId.h"
#include "fightgame/client/ClientNeighbours.h"
#include "fightgame/client/entry/Client.h"

namespace MavoGame {
namespace {

std::string& DeviceUid() {
  struct State {
    std::string _uid;
  };
  return Engine::FreshState<State>()._uid;
}

// Stores 1 for a draw above 0.5 and 0 otherwise. A key that is there already is never drawn again,
// and each key has a toss of its own.
int32_t StoredCoinToss(std::string_view key) {
  if (!Engine::Preferences::Has(key))
    Engine::Preferences::SetInt(key, Engine::Random::Shared().Between(0.f, 1.f) > 0.5f);
  return Engine::Preferences::GetInt(key);
}

}  // namespace

void Stat::TrackFacebookEvent(StatEvent statEvent, std::optional<float>) {
  const std::string name = Engine::NameOf(statEvent);
  ClientNeighbours::Current().TrackAdjustCustomEvent({{"GuideLog", Engine::Format("[NewHandTrack][{0}]", name)}});
}

std::string Stat::GetKey(StatEvent statEvent) {
  return std::string(STAT_INDEX) + Engine::ToText(static_cast<int32_t>(statEvent));
}

void Stat::InitUID() {
  constexpr std::string_view kKey = "VelmoraUID";
  if (!Engine::Preferences::Has(kKey)) Engine::Preferences::SetText(kKey, Engine::MakeRandomId());
  DeviceUid() = Engine::Preferences::GetText(kKey);
}

std::string Stat::GetUID() {
  return DeviceUid();
}

int32_t Stat::GetABTest() {
  const Client* client = Client::Inst();
  // A value set on the client wins but is not stored, so going back to -1 brings back the stored
  // toss.
  return client && client->test_ABTest != -1 ? client->test_ABTest : StoredCoinToss("ABTest");
}

bool Stat::IsRPG2Boss() {
  return StoredCoinToss("RPG2Boss") != 0;
}

}  // namespace MavoGame
