/*
 * Finds the numbered parts of a chapter's map, remembers where they rest, hides them, and then
 * shows them one by one as messages ask. Animated parts start away from their resting place or at
 * scale 0 and return to the stored state, so a repeated animation does not drift. The boss ids
 * come in through UpdateBossItem, in the order of the items, and ShowBossItem depends on them.
 */
#include "cardbattle/view/chapters/ChapterPath.h"

#include "assets/resources/ResMgr.h"
#include "cardbattle/view/WatchedBattle.h"
#include "engine/motion/Tweens.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/Value.h"

namespace CardView {
namespace {

constexpr float TIME_DOWN = 0.25f, TIME_SCALE = 0.35f, TIME_SCALE_X = 0.15f, TIME_UP = 0.4f, ROAD_UP_POS = 25;
constexpr int32_t kStagesForABoss = 3, kBossStars = 3;

constexpr const char* kOpenedNode = "chapter_root/opened_node_root/opened_node_";
constexpr const char* kUnopenedNode = "chapter_root/unopened_node_root/unopened_node_";
constexpr const char* kRoad = "chapter_root/road_root/road_";
constexpr const char* kBossItem = "chapter_root/resule_info_root/info_item_";

constexpr const char* kOpenedMarker = "UI/Scene/RPGSelectChapter/RPG_opened_node";
constexpr const char* kUnopenedMarker = "UI/Scene/RPGSelectChapter/RPG_unopened_node";
constexpr const char* kBossMarker = "UI/Scene/RPGSelectChapter/RPG_unopened_node_boss";

std::string RoleCardOf(int32_t bossId) {
  return "UI/Scene/RPGSelectChapter/RPG_role_card/RPG_role_" + std::to_string(bossId);
}

void LoadMarker(std::string_view path, Node* parent) {
  ResMgr::LoadPrefab(
      path, [](Engine::Value, Node*) {}, {}, parent);
}

Node* StarOf(Node& item, int32_t number) {
  return item.Find("stars_root/star_" + std::to_string(number));
}

}  // namespace

ChapterPath::ChapterPath(Node& scene, int32_t chapterId)
    : m_chapterId(chapterId), m_map(scene.Find("scene_root/RpgSelectChapter_map_" + std::to_string(chapterId))) {
  Node& opened = Part("chapter_root/opened_node_root");
  // The opened nodes set the count for the other kinds. Six of them call for six unopened nodes,
  // five roads, and the boss items 3 and 6.
  const int32_t count = opened.ChildCount();
  std::vector<Node*> parts;
  for (int32_t number = 1; number <= count; ++number) {
    // Parts are gathered here and hidden after the loop, so a map that lacks one throws before
    // anything has been switched off.
    m_openedPositions.push_back(parts.emplace_back(&Numbered(kOpenedNode, number))->Position());
    m_nodePositions.push_back(parts.emplace_back(&Numbered(kUnopenedNode, number))->Position());
    if (number < count) parts.push_back(&Numbered(kRoad, number));
    if (number % kStagesForABoss != 0) continue;
    m_bossItemPositions.push_back(parts.emplace_back(&Numbered(kBossItem, number))->Position());
  }
  // The common parent must be active, or an opened node would stay invisible when it is switched
  // on alone.
  opened.SetActive(true);
  for (Node* part : parts) part->SetActive(false);
}

Node& ChapterPath::Part(const std::string& path) const {
  Node* part = FindPart(m_map, path);
  if (!part) throw Engine::ArgumentError(Engine::Format("the map of chapter {0} has no \"{1}\"", m_chapterId, path));
  return *part;
}

Node& ChapterPath::Numbered(const char* prefix, int32_t number) const {
  return Part(prefix + std::to_string(number));
}

Vector3 ChapterPath::PositionOfNode(int32_t number) const {
  // Numbers start at 1, so both 0 and one past the last node are refused before the list is read.
  if (number < 1 || number > std::ssize(m_nodePositions)) {
    throw Engine::ArgumentError("there is no node " + std::to_string(number));
  }
  return m_nodePositions[number - 1];
}

void ChapterPath::Slide(Node& node, Vector3 from, Vector3 to, float seconds) {
  // An earlier slide of the same node must end first, or both would set its position.
  Engine::Tweens::Kill(&node);
  node.SetPosition(from);
  m_tweens.Add(Engine::Tweens::MoveTo(&node, to, seconds)->SetEase(Engine::Ease::Linear));
}

void ChapterPath::ShowOpenedNode(const MessageFields& fields) {
  const int32_t number = fields.Int("nodeIndex");
  Node& node = Numbered(kOpenedNode, number);
  if (!fields.Bool("isShow")) return node.SetActive(false);
  const Vector3 place = m_openedPositions.at(number - 1);
  // The node falls from height 25 to its resting place in 0.25 seconds. Slide puts it up there
  // before it is switched on.
  if (fields.Bool("needAnim")) Slide(node, {place.x, ROAD_UP_POS, place.z}, place, TIME_DOWN);
  node.SetActive(true);
  LoadMarker(kOpenedMarker, &node);
}

void ChapterPath::ShowUnopenedNode(const MessageFields& fields) {
  const int32_t number = fields.Int("nodeIndex");
  // Asking for the position first also checks the number, so a wrong one changes nothing, not even
  // when hiding.
  const Vector3 place = PositionOfNode(number);
  Node& node = Numbered(kUnopenedNode, number);
  if (!fields.Bool("isShow")) return node.SetActive(false);
  if (fields.Bool("needAnim")) Slide(node, {place.x, ROAD_UP_POS, place.z}, place, TIME_DOWN);
  node.SetActive(true);
  // Nodes 3, 6, 9 and so on get the boss marker.
  LoadMarker(number % kStagesForABoss == 0 ? kBossMarker : kUnopenedMarker, &node);
}

void ChapterPath::ShowRoad(const MessageFields& fields) {
  Node& road = Numbered(kRoad, fields.Int("nodeIndex"));
  if (fields.Bool("isShow") && fields.Bool("needAnim")) {
    // The road is flattened along x and grows back to full length in 0.15 seconds.
    road.SetLocalScale({0, 1, 1});
    m_tweens.Add(Engine::Tweens::ScaleAxisTo(&road, 0, 1, TIME_SCALE_X)->SetEase(Engine::Ease::Linear));
  }
  road.SetActive(fields.Bool("isShow"));
}

void ChapterPath::ShowBossItem(const MessageFields& fields) {
  const int32_t number = fields.Int("nodeIndex");
  Node& item = Numbered(kBossItem, number);
  if (!fields.Bool("isShow")) return item.SetActive(false);
  // Item 3 has index 0 and item 6 has index 1. A negative result would turn into a huge size_t and
  // fail the check below too.
  const size_t index = number / kStagesForABoss - 1;
  // Too few ids means that UpdateBossItem has not yet been called for this item.
  if (index >= m_bossIds.size() || index >= m_bossItemPositions.size()) {
    throw Engine::ArgumentError("the boss item " + std::to_string(number) + " has no data yet");
  }
  const bool isAnimated = fields.Bool("needAnim");
  const Vector3 place = m_bossItemPositions[index];
  // The item rises from 1.8 below its resting place in 0.4 seconds.
  if (isAnimated) Slide(item, place - Vector3(0, 1.8f, 0), place, TIME_UP);
  for (int32_t star = 1; star <= kBossStars; ++star) {
    // In an animated item the stars start at scale 0 and stay invisible until ScaleStar grows each
    // of them. Otherwise they have full size at once.
    if (Node* node = StarOf(item, star)) node->SetLocalScale(isAnimated ? Vector3() : Vector3(1, 1, 1));
  }
  item.SetActive(true);
  LoadMarker(RoleCardOf(m_bossIds[index]), item.Find("role_root/image_role"));
}

void ChapterPath::UpdateBossItem(const MessageFields& fields) {
  Node& item = Numbered(kBossItem, fields.Int("nodeIndex"));
  const int32_t stars = fields.Int("star");
  // This comes before the id is stored. A refused message must not add an entry, since that would
  // shift the ids of the items after it.
  if (stars < 1 || stars > kBossStars) throw Engine::ArgumentError("\"star\" must be 1, 2 or 3");
  // The place in the list follows the order of calls, not "nodeIndex". ShowBossItem reads the
  // first entry for item 3 and the second for item 6.
  m_bossIds.push_back(fields.Int("boss_id"));
  if (Node* row = item.Find("stars_root")) {
    // The row shifts by half a unit for each star not gained: one star gives -1, two give -0.5 and
    // three give 0.
    const float x = static_cast<float>(stars - kBossStars) / 2;
    row->SetLocalPosition({x, row->LocalPosition().y, row->LocalPosition().z});
  }
  for (int32_t star = 1; star <= kBossStars; ++star) SetActiveSelf(StarOf(item, star), star <= stars);
}

void ChapterPath::ScaleStar(const MessageFields& fields) {
  Node& star =
      Part(Engine::Format("{0}{1}/stars_root/star_{2}", kBossItem, fields.Int("nodeIndex"), fields.Int("starIndex")));
  // The star grows from its present scale, which is 0 after an animated ShowBossItem and 1 after a
  // plain one, where nothing visible happens.
  m_tweens.Add(Engine::Tweens::ScaleTo(&star, {1, 1, 1}, TIME_SCALE)->SetEase(Engine::Ease::Linear));
}

void ChapterPath::ShowReward(const MessageFields& fields) {
  Part("map_bg_root/Chest").SetActive(fields.Bool("showEff"));
}

void ChapterPath::Unload() {
  // The tweens end first, since the nodes they move belong to the map.
  m_tweens.Kill();
  for (const int32_t bossId : m_bossIds) ResMgr::UnLoadObject(RoleCardOf(bossId));
  for (const char* marker : {kOpenedMarker, kBossMarker, kUnopenedMarker}) ResMgr::UnLoadObject(marker);
  ResMgr::UnLoadObject("UI/Scene/RPGSelectChapter/RpgSelectChapter_map_" + std::to_string(m_chapterId));
}

}  // namespace CardView
