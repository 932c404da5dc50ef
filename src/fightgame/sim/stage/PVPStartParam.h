#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/TypeInfoFwd.h"

// The start record of a stage and its parts. Each lists its bytes once, in Fields.
namespace MavoGame {

class JGameStream;
class Wire;

// UTF-8, padded with zeros; a longer name is cut.
struct PlayerName {
  void SetName(std::string_view name);
  void ReadName(std::span<const uint8_t> szInputName, int32_t nLen);  // ignores a length outside 1 to 32
  std::string GetName() const;

  std::array<uint8_t, 32> szName{};
};

// The map, the difficulty and the random numbers of a fight.
struct GameParam {
  void Fields(Wire& wire);
  void Read(JGameStream& stream);
  void Write(JGameStream& stream);

  int32_t id = 0;  // the room; below 1 the stage is solo
  int32_t mapId = 0, randSeed = 0, authId = 0;
  uint8_t bAidifficult = 0;

  static void Describe(Engine::TypeInfo<GameParam>& type);
};

// A hero with whom a fight is started.
struct PlayerData : PlayerName {
  static constexpr int32_t GetSize() { return 51; }
  void Fields(Wire& wire);
  void Read(JGameStream& stream);
  void Write(JGameStream& stream);

  int64_t userId = 0;
  int32_t occ = 0;  // the hero id
  int32_t nHeadIconID = 0;
  bool bRobot = false;
  uint16_t wCamp = 0;  // carried only: all heroes fight in camp 1

  // His stars, his level and his place in the team.
  int32_t starNum = 0, curLevel = 0, mIndex = 0;
  std::vector<int32_t> skillLv;

  static void Describe(Engine::TypeInfo<PlayerData>& type);
};

// A player in the bytes of a solo fight. The program doesn't use it.
struct PlayerDataSolo : PlayerName {
  static constexpr int32_t GetSize() { return 59; }
  void Read(JGameStream& stream);

  int64_t userId = 0;
  std::vector<int32_t> szSkinID;
  int32_t nHeadIconID = 0;
  bool bRobot = false;
  uint16_t wCamp = 0;

  static void Describe(Engine::TypeInfo<PlayerDataSolo>& type);
};

// What a fight is started with: set `gameParam.mapId`, `players` and `playerCount`.
struct PVPStartParam {
  void Read(JGameStream& stream);
  void Write(JGameStream& stream);
  // playerCount as it stands, then the list. A count that the bytes left cannot hold is refused, and no player is read.
  void PlayerFields(Wire& wire);

  bool m_isTutorial = true;  // not in the bytes
  bool m_isReplay = false;
  GameParam gameParam;
  int32_t playerCount = 0;
  std::vector<PlayerData> players;

  static void Describe(Engine::TypeInfo<PVPStartParam>& type);

 private:
  void Fields(Wire& wire);
};

}  // namespace MavoGame
