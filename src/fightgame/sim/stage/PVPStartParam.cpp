/*
 * Moves the start record of a fight between memory and a byte stream. A Fields method lists the
 * members once for both directions, and the Wire made by Read or Write decides which way they go,
 * so the order in that list is the stream format.
 */
#include "fightgame/sim/stage/PVPStartParam.h"

#include <algorithm>

#include "engine/values/Characters.h"
#include "engine/values/Text.h"
#include "fightgame/sim/frames/Wire.h"

namespace MavoGame {

void PlayerName::SetName(std::string_view name) {
  // Clearing first removes the tail of a longer earlier name. A name that fills the field has no
  // closing zero.
  szName = {};
  std::copy_n(name.begin(), std::min(name.size(), szName.size()), szName.begin());
}

void PlayerName::ReadName(std::span<const uint8_t> szInputName, int32_t nLen) {
  // A length outside the field leaves the old name in place.
  if (nLen >= 1 && nLen <= std::ssize(szName)) SetName(Engine::TextOf(szInputName).substr(0, nLen));
}

std::string PlayerName::GetName() const {
  const std::string_view padded = Engine::TextOf(szName);
  return Engine::RepairText(padded.substr(0, padded.find('\0')));
}

void GameParam::Fields(Wire& wire) {
  wire(id, mapId, randSeed, authId, bAidifficult);
}

void GameParam::Read(JGameStream& stream) {
  Wire wire = Wire::Reading(stream);
  Fields(wire);
}

void GameParam::Write(JGameStream& stream) {
  Wire wire = Wire::Writing(stream);
  Fields(wire);
}

void PlayerData::Fields(Wire& wire) {
  wire(userId, occ, nHeadIconID, bRobot, wCamp, szName);
}

void PlayerData::Read(JGameStream& stream) {
  Wire wire = Wire::Reading(stream);
  Fields(wire);
}

void PlayerData::Write(JGameStream& stream) {
  Wire wire = Wire::Writing(stream);
  Fields(wire);
}

void PlayerDataSolo::Read(JGameStream& stream) {
  // The vector needs its three elements before the wire can refer to them.
  szSkinID.assign(3, 0);
  Wire::Reading(stream)(userId, szSkinID[0], szSkinID[1], szSkinID[2], nHeadIconID, bRobot, wCamp, szName);
}

void PVPStartParam::Fields(Wire& wire) {
  wire(m_isReplay);
  gameParam.Fields(wire);
  PlayerFields(wire);
}

void PVPStartParam::PlayerFields(Wire& wire) {
  wire(playerCount);
  if (wire.IsReading()) {
    players.clear();
    // Checked in 64 bits and before resize, so a damaged count cannot ask for more players than
    // the remaining bytes could hold.
    if (playerCount < 0 || int64_t{playerCount} * PlayerData::GetSize() > wire.Rest()) return wire.Reject();
    players.resize(playerCount);
  }
  for (PlayerData& player : players) player.Fields(wire);
}

void PVPStartParam::Read(JGameStream& stream) {
  Wire wire = Wire::Reading(stream);
  Fields(wire);
}

void PVPStartParam::Write(JGameStream& stream) {
  Wire wire = Wire::Writing(stream);
  Fields(wire);
}

}  // namespace MavoGame
