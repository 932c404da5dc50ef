#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Asset;
class Node;
}  // namespace Engine

// Where a hive cell's frontier runs.
enum class EnumWildArrow : int32_t { None, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight };
// The names are those of the animator's states.
enum class DRAGON_FIGHT_STATUS : int32_t {
  monster_idle,
  monster_injured,
  monster_attack,
  monster_die,
  monster_come_out
};

// The helpers of the world map's scripts. It is one class for them; each group below has a source file of its own.
class MVMapUtil {
 public:
  using Node = Engine::Node;
  using Text = std::string_view;
  using Vector3 = Engine::Vector3;
  using Nodes = std::vector<Engine::Ref<Node>>;
  using Texts = std::vector<std::string>;
  using Loaded = Engine::Callback<void(Node*)>;

  static constexpr int32_t WorldMapSizeX = 1020, WorldMapSizeY = 480;  // the cells of one server map

  static void Describe(Engine::TypeInfo<MVMapUtil>& type);
  // The program calls it at a reload.
  static void UnInit();

  // The text of a ".txt" file of the package "static_files", named without that ending; "" when it is missing.
  static std::string GetMapDataText(Text path);
  // The bytes of a ".bytes" file of the package "static_files", named without that ending, or nil.
  static std::optional<Engine::Bytes> GetLandData(Text path);
  // Of the resource pool "MapData". Throws NullReference unless a text asset is at hand.
  static Engine::Bytes GetMapDataByte(Text path);

  // Adds block samples, which are named "BlockData" and a number. `dataconfig` is a JSON array of names.
  static void InitSamples(Text dataconfig);
  // Puts the sample at an index (from 0) into `bytes` and returns its number; nil and -1 behind the last one.
  static int32_t GetSampleBytes(int32_t idx);
  // Forgets all samples of InitSamples; `bytes` stays.
  static void ReleaseSampleBytes();
  // The block sample that GetSampleBytes has read.
  static inline std::optional<Engine::Bytes> bytes;

  // ---- Sprites (MapSprites.cpp). Two tables remember the sprites below a holder, each with its local position. ----
  static constexpr const char* kHiveLine = "worldmap_hive_line";
  static inline Vector3 mutli{2, 2, 1};  // the scale of a sprite that is not in full definition

  // Remembers the sprites below a node by their names. SetMapSprite and its like show them from then on.
  static void InitMapUnder(Node& sp_parent);
  // Remembers the sprites below a node by their names, for SetServerSprite.
  static void InitServerUnder(Node& sp_parent);
  // Shows one of the remembered sprites on the node, at its place. An empty name clears the node; an unknown one
  // changes nothing.
  static void SetMapSprite(Node* trans, Text name, Text path = {});
  // SetMapSprite for a sprite that is smaller than its place; `in_definition` says that it has its full size.
  static void SetMapSpriteSize(Node* trans, Text name, bool in_definition, Text path = {});
  // SetMapSpriteSize for several nodes; the lists belong together.
  static void SetListMapSprite(const Nodes& trans, const Texts& names, const Texts& paths, bool in_definition);
  // Shows one of the remembered sprites on the node, which stays where it is.
  static void SetMapSpriteWithOutPosition(Node& trans, Text name);
  // Shows one of the sprites of InitServerUnder on the node.
  static void SetServerSprite(Node& trans, Text name);

  // Shows the sprite on those of a cell's four sides that the EnumWildArrow chooses.
  static void SetHiveSp(Node* root, Text path, int32_t arrow, Text sp_name = kHiveLine);
  // SetHiveSp for several cells; the lists belong together.
  static void SetListHiveSp(const Nodes& roots, const Texts& paths, const std::vector<int32_t>& arrows);
  // SetHiveSp for several cells, with a sprite for each; the lists belong together.
  static void SetListHiveSpWithNames(const Nodes& roots, const Texts& paths, const std::vector<int32_t>& arrows,
                                     const Texts& names);

  // Remembers the material of a node's sprite for marches.
  static void InitMapMarchMaterial(Node& trans);
  // Gives the material of InitMapMarchMaterial to the sprites on and below a node.
  static void SetMapMarchMaterial(Node& trans_root);
  static void SetLayerGrass(Node& trans);  // scales the grass textures to the units of the kit root above

  // ---- Slots (MapSlots.cpp). A slot is a node that shows one template; a child of the wanted name is kept. ----
  // Takes what leaves a slot, until it is destroyed.
  static void InitPrefabRoot(Node* root);
  // Shows a template in a slot and calls `loaded_func` with the copy; the one of `default_name` when it isn't at hand.
  static void SetActionPrefab(Node& root_trans, Text prefab_name, Loaded loaded_func, Text default_name);
  // Shows a template of the wilderness in a slot and calls `loaded_func` with the copy. One that has to be downloaded
  // comes when it arrives, unless the slot has been given another one since.
  static void SetWildPrefab(Node* root_trans, Text prefab_name, Loaded loaded_func, Text path);
  // Shows an animated template in a slot and calls `loaded_func` with the copy, in the way of SetWildPrefab.
  static void SetAnimPrefab(Node* root_trans, Text prefab_name, Loaded loaded_func, Text path);
  // Empties the slot and hands the template itself to the callback. While that isn't at hand it shows the default one,
  // which is still in the slot when the callback comes after a download.
  static void GetPrefab(Node& root_trans, Text prefab_name, Engine::Callback<void(Engine::Asset*)> load_func,
                        Text assets_name, Text default_name);
  // Puts a copy of a template below the parent, and counts it as a user of the asset at that path.
  static Node* AddChild(Node* parent, Engine::Object* obj, Text path);
  // Puts a copy of a template of the wilderness below the parent.
  static Node* AddWildChild(Node* parent, Engine::Object* obj, Text name);

  // ---- Motion (MapMotion.cpp) ----
  // Moves to the target in the time that is left. With `change_pos` it first jumps to where it should be by now. It
  // ends the movement before it, and so does a return to a MapItemPool; other tweens of the node go on.
  static void SetActionMove(Node& trans, Vector3 scouce_pos, Vector3 target_pos, bool change_pos, float time_left,
                            float cost_time);
  static void StopActionMove(Node& trans);
  // Plays a state of a monster by its number: 0 idle, 1 hurt, 2 attacking, 3 dying, 4 coming out.
  static void SetMonsterStatus(Node& trans, int32_t status);
  // Lets the CameraShake of a camera's node shake it, for 2.4 times `duration` seconds. All other tweens of the node
  // end where they stand, such as a glide, whose OnComplete then never comes.
  static void ShakeCamera(Node& trans, float duration, Vector3 strength, int32_t vibrato);
  // A trail shorter than twice the fade distance is one sprite; of a longer one only the two fading ends are shown.
  static void SetMoveFootprint(Node& trans, Text sp_name, Vector3 source_pos, Vector3 target_pos, float rotation_angle,
                               float distance, float speed, float fade_dis);

 private:
  static void ForgetSprites();
};

// The slots of the server map. What leaves one is pooled, and shown again in another.
class MVSvrMapUtil {
 public:
  static void Describe(Engine::TypeInfo<MVSvrMapUtil>& type);

  // Takes what leaves a slot.
  static void InitPrefabRoot(Engine::Node* root);
  // Shows the template `prefab_name` of the folder `path`, which ends with a slash, in a slot.
  static void SetPrefab(Engine::Node& root_trans, std::string_view path, std::string_view prefab_name);
};
