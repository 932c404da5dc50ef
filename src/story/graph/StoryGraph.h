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

class StoryGameMgr;

// Plays a designer's graph. It keeps the list of running nodes; a node that finishes leaves it, the last one takes its
// place and may miss a frame, and the successors are entered inside that call, depth first. Any of them may stop,
// replace or restart the graph, so every walk ends when the run that it began in is over.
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
  bool HasVideo() const;    // false from the moment the video is hidden, which ends it
  float VideoTime() const;  // from 0 to 1
  void SetVideoLoop(bool loop) const;
  void SetPlayBackSpeed(float speed) const;
  void PlaySoundEffect(Engine::AudioClip* clip) const;
  void PlayBGM(Engine::AudioClip* clip) const;
  void StopBGM() const;

  static void Describe(Engine::TypeInfo<StoryGraph>& type);

 protected:
  void AtDestruction() override;

 private:
  void EndRun();
  bool CountEntry();
  void FinishVideos();
  StoryGameMgr* Player() const;
  Engine::Node* Record(Engine::Node* object);

  StoryBaseNode::NodeList runningNodeList;
  std::vector<Engine::Ref<Engine::Node>> instantiateObjects;
  uint32_t m_run = 0;
};
