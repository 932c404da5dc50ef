#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// The records in which grids and routes travel between the scripts and the walker managers.

// A cell of the grid on which townspeople walk.
struct SceneGrid {
  int32_t grid_id = 0, x = 0, y = 0;
  int32_t can_walk = 0;
  Engine::Vector3 position;  // in the space of the walkers' parent

  static void Describe(Engine::TypeInfo<SceneGrid>& type);
};

// A grid on which townspeople walk: its side and its cells.
struct BasicNpcGridInfo {
  int32_t size = 0;
  std::vector<SceneGrid> grid_id_2_coord_list;

  static void Describe(Engine::TypeInfo<BasicNpcGridInfo>& type);
};

// Whether people can walk on a cell now.
struct UserGrid {
  int32_t id = 0;
  int32_t status = 0;  // 0 makes the cell a wall

  static void Describe(Engine::TypeInfo<UserGrid>& type);
};

// The cells that a player's buildings have changed.
struct UserNpcGridInfo {
  std::vector<UserGrid> grid_id_list;

  static void Describe(Engine::TypeInfo<UserNpcGridInfo>& type);
};

// A cell as the older managers hand it out and the walkers take it in. It is a copy: changing it changes no grid.
struct PathBlockNode {
  int32_t x = 0, y = 0;
  bool IsWall = false, IsNeedBlock = false;
  Engine::Vector3 Pos;

  bool IsWalkable() const { return !IsWall && !IsNeedBlock; }
  void SetNeedBlock(bool isBlocked) { IsNeedBlock = isBlocked; }

  static void Describe(Engine::TypeInfo<PathBlockNode>& type);
};

// A step of an older manager's unsmoothed route.
struct PathNode {
  int32_t X = 0, Y = 0;
  PathBlockNode UserContext;

  static void Describe(Engine::TypeInfo<PathNode>& type);
};

// Only scripts fill the rest.

// The cells of one area.
struct SceneGridData {
  int32_t subscene_id = 0;
  std::vector<SceneGrid> grid_list;

  static void Describe(Engine::TypeInfo<SceneGridData>& type);
};

// The cells of all areas, with the areas' centres.
struct SceneGridDataList {
  std::vector<SceneGridData> subcene_list;
  std::vector<Engine::Vector3> subscene_central_pos_list;

  static void Describe(Engine::TypeInfo<SceneGridDataList>& type);
};

// A townsperson.
struct NpcData {
  int32_t id = 0, type_id = 0;
  bool on_march = false;

  static void Describe(Engine::TypeInfo<NpcData>& type);
};

// A townsperson with his area.
struct HumanData {
  int32_t id = 0, type_id = 0, scene_id = 0;
  bool on_march = false;

  static void Describe(Engine::TypeInfo<HumanData>& type);
};

// Has no members.
struct DataStruct {
  static void Describe(Engine::TypeInfo<DataStruct>& type);
};
