#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// The JSON of "UI/Scene/MainCity/config". Points are counted from 1, paths from 0.

// A kind of person.
struct ModelConfig {
  int32_t id = 0;
  std::vector<std::string> model_list;
  float speed_lower_limit = 0, speed_upper_limit = 0;
  std::string sound_name;  // played on a tap

  float speed() const;  // drawn anew at each call

  static void Describe(Engine::TypeInfo<ModelConfig>& type);
};

// A building, and where people stop for it.
struct BuildPosId {
  int32_t build_id = 0;
  int32_t point_idx = 0;  // the point in front of the building

  static void Describe(Engine::TypeInfo<BuildPosId>& type);
};

// Two points between which people can walk.
struct PeoplePathEdge {
  int32_t from = 0, to = 0;

  static void Describe(Engine::TypeInfo<PeoplePathEdge>& type);
};

// A path that people take.
struct PeoplePath {
  std::vector<int32_t> path;  // its points in walking order

  static void Describe(Engine::TypeInfo<PeoplePath>& type);
};

// A point with the paths that start there.
struct PointPathList {
  int32_t point_idx = 0;
  std::vector<int32_t> path_idx_list;  // the paths that start there

  static void Describe(Engine::TypeInfo<PointPathList>& type);
};

// The path graph of one area of the city.
struct SceneConfig {
  int32_t id = 0;
  std::vector<BuildPosId> build_pos_point_idx;
  std::vector<Engine::Vector3> vertex_list;  // in the space of "model_root"
  std::vector<PeoplePathEdge> edge_list;     // only for the graph's editor
  std::vector<PeoplePath> total_path_list;
  std::vector<PointPathList> point_idx_path_idx_list;

  static void Describe(Engine::TypeInfo<SceneConfig>& type);
};

// Each person draws its habits from these ranges, whose limits are included. Times are seconds.
struct MainCityPeopleConfig {
  std::vector<ModelConfig> walk_people;
  std::vector<SceneConfig> scene;
  float walk_time_lower_limit = 0, walk_time_upper_limit = 0;
  float stay_time_lower_limit = 0, stay_time_upper_limit = 0;
  // Only kept for the scripts.
  float stay_time_after_sign_action_lower_limit = 0, stay_time_after_sign_action_upper_limit = 0;
  int32_t round_upper_limit = 0, round_lower_limit = 0;
  int32_t sign_action_lower_limit = 0, sign_action_upper_limit = 0;

  static void Describe(Engine::TypeInfo<MainCityPeopleConfig>& type);
};
