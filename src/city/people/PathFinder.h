#pragma once

#include <vector>

#include "city/people/MainCityPeopleConfig.h"
#include "engine/values/Dictionary.h"

namespace Engine {
class Random;
}

// The path graph of one scene, and who is on which path. It chooses a person's next path: if possible one that doesn't
// lead back, that nobody else walks and that, while MainCityPeopleManager::s_can_cross_train is false, stays on its
// side of the train line, or one to an open building. A person is a number.
class PathFinder {
 public:
  enum class EnumArea : int32_t { Left, Right };  // of the train line

  struct Request {
    int32_t person = 0;
    int32_t from = 0, avoided = -1;  // points
    bool seeksBuilding = false;
    bool mayCrossTrain = true;
  };

  struct Choice {
    std::vector<Engine::Vector3> points;  // empty when no path starts there
    bool leadsToBuilding = false;
    int32_t endPoint = 1;
  };

  std::vector<Engine::Vector3> point_pos;  // point n is element n - 1
  Engine::Dictionary<int32_t, std::vector<int32_t>> point_idx_2_path_idx;
  std::vector<std::vector<int32_t>> path_list;
  Engine::Dictionary<int32_t, bool> building_point_idx;  // true while the building is open
  Engine::Dictionary<int32_t, int32_t> build_pos_id_to_point_idx;
  Engine::Dictionary<int32_t, int32_t> instance_id_2_path_idx;
  std::vector<int32_t> occupy_path_idx_set;

  PathFinder() = default;
  explicit PathFinder(const SceneConfig& scene);  // reports and leaves out what names no point

  // The person leaves its path and is recorded on the chosen one.
  Choice GetPathList(const Request& request, Engine::Random& random);

  void SetAvailableBuildingList(const std::vector<int32_t>& buildingIds);  // all others are closed
  void SetObjOccupyPath(int32_t person, int32_t path);
  void RemoveObjOccupyPath(int32_t person);
  void Clear();  // nobody is on any path

  // On which side of the train line a point of the shipped graph lies.
  static EnumArea JudgeArea(int32_t point);

  static void Describe(Engine::TypeInfo<PathFinder>& type);

 private:
  bool IsPoint(int32_t point) const { return point >= 1 && point <= std::ssize(point_pos); }
  bool IsWalkable(int32_t path) const;
  bool IsOccupied(int32_t path) const;
  bool IsForbidden(int32_t path, const Request& request) const;
  int32_t DrawAnyPath(const std::vector<int32_t>& candidates, const Request& request, Engine::Random& random) const;
};
