#pragma once

#include <cstdint>

#include "engine/motion/Ease.h"
#include "engine/scene/Routine.h"
#include "engine/values/Vectors.h"

// Ambient life: a swarm of decorative creatures, each of which wanders for a while.

namespace Engine {
class Template;
}

// Wanders on curves through a box around its start, facing left or right, until it destroys its node. At the start it
// puts an effect into its weapon. A speed or a turn rate of 0 or less ends the wandering.
class RandomMovement final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RandomMovement>& type);

  float range_x_min = 0, range_x_max = 6, range_y_min = -1, range_y_max = 1, range_z_min = -1, range_z_max = 1;
  float speed_min = 1, speed_max = 2;
  float fire_interval_min = 0.1f, fire_interval_max = 1;  // only stored
  float next_destination_least_distance = 2;
  float curve_control_point_offset = 0.5f;
  float destroy_time = 12;
  float rotate_speed = 10;  // degrees a second
  int32_t ease = Engine::Ease::Linear;
  Engine::Ref<Engine::Template> fire_prefab;

  void OnStart() override;

 private:
  void Fire() const;
  Engine::Routine Wander();
  Engine::Vector3 DrawDestination() const;

  Engine::Vector3 m_origin_local_pos;
};

// Scatters a random number of copies below its child "root", one after the other. Disabling it removes them.
class RandomSpawn final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RandomSpawn>& type);

  Engine::Ref<Engine::Template> spawn_prefab;
  int32_t spawn_lower_limit = 10, spawn_upper_limit = 20;  // the upper one is exclusive
  Engine::Vector3 local_origin;
  float spawn_range_x_min = -1, spawn_range_x_max = 1;
  float spawn_range_y_min = -1, spawn_range_y_max = 1;
  float spawn_range_z_min = -1, spawn_range_z_max = 1;
  float spawn_interval_min = 0, spawn_interval_max = 0.3f;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Engine::Routine Spawn();
};
