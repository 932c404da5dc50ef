#pragma once

#include <string>
#include <vector>

#include "cardbattle/view/MessageFields.h"
#include "cardbattle/view/OwnedTweens.h"
#include "cardbattle/view/ShownThing.h"

namespace CardView {

// The path of one chapter: its stages, the roads between them, and an item about the boss at every third stage. It
// starts with everything hidden. An operation throws ArgumentError for what the map lacks, and then changes nothing.
class ChapterPath {
 public:
  ChapterPath(Node& scene, int32_t chapterId);

  void ShowOpenedNode(const MessageFields& fields);
  void ShowUnopenedNode(const MessageFields& fields);
  void ShowRoad(const MessageFields& fields);
  void ShowBossItem(const MessageFields& fields);
  void UpdateBossItem(const MessageFields& fields);  // once for each item, in their order, before it is shown
  void ScaleStar(const MessageFields& fields);
  void ShowReward(const MessageFields& fields);
  Vector3 PositionOfNode(int32_t number) const;

  void Unload();  // the assets, once the map has been destroyed

 private:
  Node& Part(const std::string& path) const;
  Node& Numbered(const char* prefix, int32_t number) const;
  void Slide(Node& node, Vector3 from, Vector3 to, float seconds);

  int32_t m_chapterId;
  Ref<Node> m_map;
  std::vector<Vector3> m_nodePositions, m_openedPositions, m_bossItemPositions;  // at rest
  std::vector<int32_t> m_bossIds;
  OwnedTweens m_tweens;
};

}  // namespace CardView
