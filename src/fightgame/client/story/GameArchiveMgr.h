#pragma once

#include "base/runtime/Singleton.h"
#include "engine/values/Conversion.h"
#include "engine/values/Value.h"
#include "framework/runtime/bridge/GameArchiveNode.h"

namespace MavoGame {

// The parameter of the event StartArchive.
struct GameArchiveLoadInfo {
  int32_t MapId = 0, TimelineId = 0;
  bool ContainFight = false;

  static GameArchiveLoadInfo From(const Engine::Value& parameter);  // throws InvalidCast
  static void Describe(Engine::TypeInfo<GameArchiveLoadInfo>& type);
};

// Remembers how far the opening story has come, so that the scripts can resume it there. After EnableArchive(true) that
// is also kept in the preferences, together with the user who came that far. It also plays the two chains of cutscenes
// that move the story on.
class GameArchiveMgr : public ServerSingleton<GameArchiveMgr> {
 public:
  static constexpr std::string_view GameArchiveNodeName = "GameArchiveNode", GameUID = "GameUID";

  // The nodes that the test-route picker offers for the test groups -1, 0 and 1: all, until the scripts say otherwise.
  static Engine::Dictionary<int32_t, Engine::Array<int32_t>> VersionNodes;

  void Init() override;
  // Whether the story's progress is kept beyond this run. It isn't until this is called with true.
  void EnableArchive(bool flag);
  GameArchiveNode ReadGameArchiveNodeFromCache() const;  // None when another user has stored it
  // The story has come so far.
  void SetArchiveNode(GameArchiveNode node);
  // Notes the present player as the one whose progress is kept.
  void SetUID();
  // Forgets how far the story has come.
  static void ClearGameArchive();

  // Raises StartArchive; the scripts call OnLoaded when they are there.
  void Load() { Load(TargetLoadGameArchiveNode()); }
  void Load(GameArchiveNode targetNode);
  static GameArchiveLoadInfo NewGameArchiveInfo(int32_t mapId, bool containFight) { return {mapId, 0, containFight}; }
  // The scripts are where Load has sent them.
  void OnLoaded();
  void AddLoadCount() { ++LoadCount; }
  // Where the story goes on. What is kept is read anew each time, because the fight game starts before the scripts have
  // said who plays.
  GameArchiveNode TargetLoadGameArchiveNode() const {
    return m_isTargetKept ? ReadGameArchiveNodeFromCache() : m_target;
  }

  // Plays the cutscenes from the opening stage to the city.
  void PlayStage3_Timeline2();
  void Play_JiuGuanJiaoTan();  // the talk in the bar

  static void Describe(Engine::TypeInfo<GameArchiveMgr>& type);

  bool EnableGameArchive = false;  // without it the nodes live in memory only
  GameArchiveNode CurGameArchiveNode = GameArchiveNode::None;
  int32_t LoadCount = 0;

 private:
  void SetTarget(GameArchiveNode node);
  void PlayDriveHome();
  void PlayArrival();

  GameArchiveNode m_target = GameArchiveNode::None;
  bool m_isTargetKept = false;  // it is the one in the preferences
};

}  // namespace MavoGame
