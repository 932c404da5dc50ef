/*
 * Looks up map sprites by name and puts them on scene nodes. InitMapUnder and InitServerUnder each
 * read the sprite renderers below a holder node into a table of their own, keeping the sprite and
 * its node's local position under the sprite's name. The setters then go through ShowSprite, which
 * reads one of the two tables, so a table has to be filled before names can be found in it. Both
 * tables and the material that marches share sit in one state object, which ForgetSprites empties.
 * The list methods check their lengths first and then repeat the method for a single node.
 */
#include <algorithm>
#include <array>

#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/kit/KitRoot.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Dictionary.h"
#include "worldmap/map/MVMapUtil.h"
#include "worldmap/map/MapNodes.h"

using Engine::Node;
using Engine::SpriteRenderer;

namespace {

// The position is relative to the parent of the node that held the sprite, so it suits a target
// whose parent is laid out in the same way.
struct SpriteData {
  Engine::Ref<Engine::Sprite> sprite;
  Engine::Vector3 position;
};
using SpriteTable = Engine::Dictionary<std::string, SpriteData>;

struct MapSpriteState {
  SpriteTable map, serverMap;
  Engine::Ref<Engine::Material> marchMaterial;
};
MapSpriteState& MapSprites() {
  return Engine::FreshState<MapSpriteState>();
}

// Clearing first makes a second call replace the table instead of colliding with its own earlier
// names. A renderer without a sprite is logged and skipped.
void FillSpriteTable(SpriteTable& table, const Node& holder) {
  table.Clear();
  for (const SpriteRenderer* renderer : holder.GetAllBelow<SpriteRenderer>(true)) {
    Engine::Sprite* sprite = renderer->GetSprite();
    if (!sprite) {
      Engine::Log::Error("srs[i].transform:" + renderer->GetNode().Name());
    } else if (table.Contains(sprite->Name())) {
      // Of two sprites with one name only one could be found later. The throw leaves the entries
      // that were read before it in the table.
      throw Engine::DuplicateKey("Two map sprites are named \"" + sprite->Name() + "\"");
    } else {
      table.Set(sprite->Name(), {sprite, renderer->GetNode().LocalPosition()});
    }
  }
}

enum class SpritePosition { Keep, FromTable };

// An empty name takes the sprite away and leaves the node where it is. An unknown name leaves both
// the sprite and the position as they were, and is reported unless it has the optional prefix.
void ShowSprite(const SpriteTable& table, Node& node, std::string_view name, SpritePosition position) {
  constexpr std::string_view kOptionalPrefix = "0-00-10";  // tiles that a map may lack
  if (name.empty()) return WorldMap::RequireSpriteRenderer(node).SetSprite(nullptr);
  if (const SpriteData* entry = table.Find(name)) {
    WorldMap::RequireSpriteRenderer(node).SetSprite(entry->sprite);
    if (position == SpritePosition::FromTable) node.SetLocalPosition(entry->position);
  } else if (!name.starts_with(kOptionalPrefix)) {
    Engine::ReportMistake("SetSprite Error name:" + std::string(name));
  }
}

template <class... Lists>
void RequireEntriesFor(const MVMapUtil::Nodes& nodes, const Lists&... lists) {
  // Longer lists pass and their extra entries go unused: 3 nodes with lists of 3 and 5 are fine,
  // while lists of 3 and 2 have a minimum of 2 and throw. The callers check before their loops, so
  // a short list changes no node.
  if (std::min({lists.size()...}) < nodes.size()) throw Engine::RangeError("A list is shorter than that of the nodes");
}

// The order fixes the bits below: the name at index i belongs to the bit 1 << i, so top_root at
// index 2 goes with 4. Change both together.
constexpr std::array<std::string_view, 4> kHiveSideNames = {"left_root", "right_root", "top_root", "bottom_root"};
// A bit for each of those names.
constexpr uint8_t kLeftSide = 1, kRightSide = 2, kTopSide = 4, kBottomSide = 8;

struct HiveFrontier {
  EnumWildArrow arrow;
  uint8_t sides;
};

// The cells are seen as diamonds, so a corner on the screen is where two sides meet.
constexpr HiveFrontier kHiveFrontiers[] = {
    {EnumWildArrow::Left, kTopSide | kLeftSide}, {EnumWildArrow::Right, kBottomSide | kRightSide},
    {EnumWildArrow::Top, kTopSide | kRightSide}, {EnumWildArrow::Bottom, kBottomSide | kLeftSide},
    {EnumWildArrow::TopLeft, kTopSide},          {EnumWildArrow::TopRight, kRightSide},
    {EnumWildArrow::BottomLeft, kLeftSide},      {EnumWildArrow::BottomRight, kBottomSide},
};

// An arrow without a row yields 0, which SetHiveSp shows as a cell with no border lines. Left
// yields 4 | 1 = 5.
uint8_t HiveSidesOf(int32_t arrow) {
  const auto row = std::ranges::find(kHiveFrontiers, static_cast<EnumWildArrow>(arrow), &HiveFrontier::arrow);
  return row == std::end(kHiveFrontiers) ? 0 : row->sides;
}

}  // namespace

void MVMapUtil::ForgetSprites() {
  MapSprites() = {};
}

void MVMapUtil::InitMapUnder(Node& sp_parent) {
  FillSpriteTable(MapSprites().map, sp_parent);
}

void MVMapUtil::InitServerUnder(Node& sp_parent) {
  FillSpriteTable(MapSprites().serverMap, sp_parent);
}

void MVMapUtil::SetMapSprite(Node* trans, Text name, Text path) {
  Node* node = MVUI::GetTrans(trans, path);
  if (!node) return Engine::Log::Error("get trans null");
  ShowSprite(MapSprites().map, *node, name, SpritePosition::FromTable);
}

void MVMapUtil::SetMapSpriteSize(Node* trans, Text name, bool in_definition, Text path) {
  Node* node = MVUI::GetTrans(trans, path);
  if (!node) return Engine::Log::Error("get trans null:" + std::string(path));
  ShowSprite(MapSprites().map, *node, name, SpritePosition::FromTable);
  // The scale is set for an empty name too, since ShowSprite doesn't tell whether it found a
  // sprite.
  node->SetLocalScale(in_definition ? Vector3::One : mutli);
}

void MVMapUtil::SetListMapSprite(const Nodes& trans, const Texts& names, const Texts& paths, bool in_definition) {
  RequireEntriesFor(trans, names, paths);
  for (size_t i = 0; i < trans.size(); ++i) SetMapSpriteSize(trans[i], names[i], in_definition, paths[i]);
}

void MVMapUtil::SetMapSpriteWithOutPosition(Node& trans, Text name) {
  ShowSprite(MapSprites().map, trans, name, SpritePosition::Keep);
}

void MVMapUtil::SetServerSprite(Node& trans, Text name) {
  ShowSprite(MapSprites().serverMap, trans, name, SpritePosition::FromTable);
}

void MVMapUtil::SetHiveSp(Node* root, Text path, int32_t arrow, Text sp_name) {
  Node& cell = WorldMap::RequireNode(root, path);
  std::array<Node*, kHiveSideNames.size()> sides;
  // Finds the four side nodes before changing one, so a lookup that throws leaves the cell as it
  // was.
  for (size_t i = 0; i < sides.size(); ++i) sides[i] = &WorldMap::RequireNode(&cell, kHiveSideNames[i]);
  const uint8_t shown = HiveSidesOf(arrow);
  for (size_t i = 0; i < sides.size(); ++i) {
    // Clearing comes first for the sides that stay visible too: if sp_name is unknown, ShowSprite
    // leaves the node alone, and the line of an earlier arrow would remain.
    SetMapSpriteWithOutPosition(*sides[i], {});
    // The shift binds tighter than the mask, so this tests bit i. For 5 it holds at i = 0 and i =
    // 2, which are left_root and top_root.
    if (shown >> i & 1) SetMapSpriteWithOutPosition(*sides[i], sp_name);
  }
}

void MVMapUtil::SetListHiveSp(const Nodes& roots, const Texts& paths, const std::vector<int32_t>& arrows) {
  SetListHiveSpWithNames(roots, paths, arrows, Texts(roots.size(), kHiveLine));
}

void MVMapUtil::SetListHiveSpWithNames(const Nodes& roots, const Texts& paths, const std::vector<int32_t>& arrows,
                                       const Texts& names) {
  RequireEntriesFor(roots, paths, arrows, names);
  for (size_t i = 0; i < roots.size(); ++i) SetHiveSp(roots[i], paths[i], arrows[i], names[i]);
}

void MVMapUtil::InitMapMarchMaterial(Node& trans) {
  // Not the renderer's own copy: that would be destroyed with it, under the feet of all marches.
  MapSprites().marchMaterial = WorldMap::RequireSpriteRenderer(trans).SharedMaterial();
}

// InitMapMarchMaterial comes first: before it, and after ForgetSprites, there is no stored
// material to hand out.
void MVMapUtil::SetMapMarchMaterial(Node& trans_root) {
  for (SpriteRenderer* renderer : trans_root.GetAllBelow<SpriteRenderer>(true)) {
    renderer->SetSharedMaterial(MapSprites().marchMaterial);
  }
}

void MVMapUtil::SetLayerGrass(Node& trans) {
  Engine::KitRoot* root = Engine::KitRoot::Of(&trans);
  if (!root) throw Engine::NullReference("The grass layer \"" + trans.Name() + "\" has no KitRoot above it");
  // Must come before the loop, which reads the root's scale.
  root->UpdateScale();
  for (SpriteRenderer* renderer : trans.GetAllBelow<SpriteRenderer>(true)) {
    const Engine::Texture* texture = renderer->GetSprite() ? renderer->GetSprite()->GetTexture() : nullptr;
    // A material of the renderer's own, because the value below depends on the width of its
    // texture; in a shared one the last renderer would decide for the others.
    Engine::Material* material = texture ? renderer->OwnMaterial() : nullptr;
    if (!material) continue;
    // A root scale of 0.5 and a texture 256 wide give 1 / 0.5 / 256 = 0.0078125.
    material->SetFloat("_TexScale", 1 / root->GetNode().LocalScale().x / static_cast<float>(texture->Width()));
  }
}
