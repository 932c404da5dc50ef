#pragma once

#include <string_view>

#include "engine/render/Camera.h"

// Tints the scene by how far its camera is zoomed out: the field of view picks the global shader colour "GlobalColor"
// between two colours.
class ShaderGlobalColorCtl final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ShaderGlobalColorCtl>& type);

  static inline float m_fov_min = 2, m_fov_max = 6;
  static inline Engine::Colour m_fov_min_color{0.8f, 0.8f, 0.8f}, m_fov_max_color{1, 1, 1};

  // The colours are HTML colours; any other text is transparent black.
  static void InitGlobalColorConfig(float fov_min, float fov_max, std::string_view fov_min_color,
                                    std::string_view fov_max_color);

  Engine::Ref<Engine::Camera> m_camera;

  void OnStart() override { Publish(); }
  void OnFrame() override;

 private:
  void Publish() const;

  Engine::Colour m_color{1, 1, 1};
};
