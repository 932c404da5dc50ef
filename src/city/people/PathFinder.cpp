/*
 * Draws the next path for a person on a graph whose points count from 1 and whose paths count from
 * 0. GetPathList gives up the person's old path, sorts the usable ones from its point into those
 * to open buildings and free ones, draws one and occupies it. The occupied paths and the open
 * buildings are shared by the people of a scene, so one person's draw affects the next.
 */
#include "city/people/PathFinder.h"

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Numbers.h"

namespace {

constexpr int kDrawsForAllowedPath = 31;

int32_t DrawPathOf(const std::vector<int32_t>& paths, Engine::Random& random) {
  return paths[random.Below(0, static_cast<int32_t>(paths.size()))];
}

}  // namespace

PathFinder::PathFinder(const SceneConfig& scene) : point_pos(scene.vertex_list) {
  const auto report = [&](const char* thing, int32_t number) {
    Engine::ReportMistake("The " + std::string(thing) + " " + Engine::ToText(number) + " of the people's scene " +
                          Engine::ToText(scene.id) + " names no point of its graph.");
  };
  for (const BuildPosId& building : scene.build_pos_point_idx) {
    if (!IsPoint(building.point_idx)) {
      report("building", building.build_id);
      continue;
    }
    build_pos_id_to_point_idx.Set(building.build_id, building.point_idx);
    // A building counts as open until SetAvailableBuildingList is first called. Two buildings on
    // one point share this flag.
    building_point_idx.Set(building.point_idx, true);
  }
  // A broken path keeps its place, as the others are known by their index.
  for (const PeoplePath& path : scene.total_path_list) {
    const auto index = static_cast<int32_t>(path_list.size());
    path_list.push_back(path.path);
    if (!IsWalkable(index)) report("path", index);
  }
  for (const PointPathList& start : scene.point_idx_path_idx_list) {
    point_idx_2_path_idx.Set(start.point_idx, start.path_idx_list);
  }
}

PathFinder::Choice PathFinder::GetPathList(const Request& request, Engine::Random& random) {
  // Comes first so that the person's own path does not count as occupied in the draw below.
  RemoveObjOccupyPath(request.person);
  std::vector<int32_t> candidates, toBuildings, free;
  if (const std::vector<int32_t>* paths = point_idx_2_path_idx.Find(request.from)) candidates = *paths;
  std::erase_if(candidates, [&](int32_t path) { return !IsWalkable(path); });
  if (candidates.empty()) return {};

  for (const int32_t path : candidates) {
    if (IsForbidden(path, request)) continue;
    const int32_t end = path_list[path].back();
    // A path to an open building qualifies even when it is occupied or ends at the avoided point.
    // One to a closed building is treated like an ordinary path.
    if (const bool* isOpen = building_point_idx.Find(end); isOpen && *isOpen) {
      toBuildings.push_back(path);
    } else if (end != request.avoided && !IsOccupied(path)) {
      free.push_back(path);
    }
  }

  Choice choice;
  choice.leadsToBuilding = request.seeksBuilding && !toBuildings.empty();
  const std::vector<int32_t>& best = choice.leadsToBuilding ? toBuildings : free;
  // When no path fits, the draw goes over the candidates again, occupied ones and those to the
  // avoided point included, so the person still gets a path.
  const int32_t chosen = best.empty() ? DrawAnyPath(candidates, request, random) : DrawPathOf(best, random);
  for (const int32_t point : path_list[chosen]) choice.points.push_back(point_pos[point - 1]);
  choice.endPoint = path_list[chosen].back();
  SetObjOccupyPath(request.person, chosen);
  return choice;
}

int32_t PathFinder::DrawAnyPath(const std::vector<int32_t>& candidates, const Request& request,
                                Engine::Random& random) const {
  for (int draw = 0; draw < kDrawsForAllowedPath; ++draw) {
    const int32_t path = DrawPathOf(candidates, random);
    if (!IsForbidden(path, request)) return path;
  }
  return candidates.front();
}

bool PathFinder::IsWalkable(int32_t path) const {
  // The index comes from the config, so its range is checked before it is used. GetPathList reads
  // the last point of a path and relies on the check for an empty one.
  return path >= 0 && path < std::ssize(path_list) && !path_list[path].empty() &&
         std::ranges::all_of(path_list[path], [&](int32_t point) { return IsPoint(point); });
}

bool PathFinder::IsOccupied(int32_t path) const {
  return std::ranges::find(occupy_path_idx_set, path) != occupy_path_idx_set.end();
}

bool PathFinder::IsForbidden(int32_t path, const Request& request) const {
  // The starting point sets the side: from 5, a path over 12 is forbidden, as 5 is Left and 12 is
  // Right, while 12, 14, 21 stays on one side.
  const auto isAcross = [&](int32_t point) { return JudgeArea(point) != JudgeArea(request.from); };
  return !request.mayCrossTrain && std::ranges::any_of(path_list[path], isAcross);
}

void PathFinder::SetAvailableBuildingList(const std::vector<int32_t>& buildingIds) {
  // Closes the buildings first, so an empty list leaves none open.
  for (auto& building : building_point_idx) building.value = false;
  for (const int32_t id : buildingIds) {
    const int32_t* point = build_pos_id_to_point_idx.Find(id);
    if (bool* isOpen = point ? building_point_idx.Find(*point) : nullptr) *isOpen = true;
  }
}

void PathFinder::SetObjOccupyPath(int32_t person, int32_t path) {
  instance_id_2_path_idx.Set(person, path);
  if (!IsOccupied(path)) occupy_path_idx_set.push_back(path);
}

void PathFinder::RemoveObjOccupyPath(int32_t person) {
  // The pointer leads into the map, so the entry has to be removed after the erase.
  if (const int32_t* path = instance_id_2_path_idx.Find(person)) std::erase(occupy_path_idx_set, *path);
  instance_id_2_path_idx.Remove(person);
}

void PathFinder::Clear() {
  instance_id_2_path_idx.Clear();
  occupy_path_idx_set.clear();
}

// These numbers are those of the shipped graph.
PathFinder::EnumArea PathFinder::JudgeArea(int32_t point) {
  const auto within = [point](int32_t first, int32_t last) { return point >= first && point <= last; };
  // Numbers outside these ranges are Right, such as 21, 23 and 42, so renumbering the points means
  // changing the ranges too.
  return within(1, 10) || within(16, 20) || point == 22 || within(24, 41) ? EnumArea::Left : EnumArea::Right;
}
