#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/graphs/Graph.h"
#include "story/graph/StoryBaseNode.h"

namespace Engine {
class AudioClip;
class Node;
class Template;
}  // namespace Engine

namespace Story {
class ComingEvents;
}

class StoryGameMgr;

// Plays a designer's graph. It keeps the list of running nodes; a node that finishes leaves it, the last one takes its
// place and may miss a frame, and the successors are entered inside that call, depth first. Any of them may stop,
// replace or restart the graph, so every walk ends when the run that it began in is over.
//
// A story always goes on. A node that lacks what would end it ends at once. One that waits for an event which the story
// can't send any more gets it all the same, unless the others lead to the story's end without it. A story without an
// EndNode ends when no node runs. Each such mistake is named. What no node sends is left to scripts and animations,
// however long it takes.
//
// Screens, videos, sounds and timelines come from the player. Without one, and once the run is over, loads give null
// and nothing is played.
class StoryGraph : public Engine::Graph {
 public:
  // More entries than this in one frame are taken for a circle of nodes that finish at once.
  static constexpr int32_t kMaxEntriesPerFrame = 1000;

  // The story is being played.
  bool isStart = false;
  // The path that the scripts asked for; they get it back at the end. Only the graph at that path has one.
  std::string param;

  // The path that is told at the story's end.
  void SetParam(std::string_view path) { param = path; }
  void StartPlay();
  void UpdateNode(float deltaTime);
  void AddPlayNode(StoryBaseNode& node);
  // The successors are `addNodes`, or without them all nodes that the outputs lead to.
  void OnNodePlayFinish(StoryBaseNode& node, const StoryBaseNode::NodeList* addNodes);
  // Ends the run and tells the scripts.
  void StopPlay();
  // Ends the run without telling anybody, and takes music, video and objects away.
  void OnExit();
  void ClearUI();

  bool IsRunning(const StoryBaseNode& node) const;
  const StoryBaseNode::NodeList& RunningNodes() const { return runningNodeList; }
  // Changes when a run starts or ends.
  uint32_t RunNumber() const { return m_run; }

  // What these make is destroyed at the graph's exit.
  Engine::Node* LoadUIPrefab(Engine::Template& prefab);
  Engine::Node* LoadGamePrefab(Engine::Template& prefab);
  Engine::Node* LoadTimelinePrefab(Engine::Template& prefab);

  void PlayAVProVideo(std::string_view path, bool loop) const;
  void HideVideo() const;
  bool HasVideo() const;        // false from the moment the video is hidden, which ends it
  bool HasVideoFailed() const;  // the video that was asked for last can't be played
  bool IsVideoEndless() const;  // it begins again and again, or stands still
  float VideoTime() const;      // from 0 to 1
  void SetVideoLoop(bool loop) const;
  void SetPlayBackSpeed(float speed) const;
  void PlaySoundEffect(Engine::AudioClip* clip) const;
  int32_t PlayBGM(Engine::AudioClip* clip) const;  // the music's number
  void EndBGM(int32_t number) const;               // unless other music has begun since

  static void Describe(Engine::TypeInfo<StoryGraph>& type);

 protected:
  void AtDestruction() override;

 private:
  void EndRun();
  void EndWithoutEndNode();
  void EndVainWaits();
  bool EndVainWait(const Story::ComingEvents& coming, bool wasMissed);
  void WarnOfStandstill(float deltaTime);
  bool CountEntry();
  void UncoverScene() const;
  void FinishVideos();
  StoryGameMgr* Player() const;
  Engine::Node* Record(Engine::Node* object);

  StoryBaseNode::NodeList runningNodeList;
  std::vector<Engine::Ref<Engine::Node>> instantiateObjects;
  uint32_t m_run = 0;
  Engine::Ref<StoryBaseNode> m_lastFinished;
  float m_sinceCheck = 0;  // seconds since the last search for vain waits
  float m_standsFor = 0;   // seconds in which only a script could have done something
};
