/*
 * Maps the camera's field of view to a colour each frame and publishes it when it changes. The
 * range and its colours are static, so one configuration serves all controllers.
 */
#include "worldmap/looks/ShaderGlobalColorCtl.h"

#include <algorithm>

#include "engine/render/PropertyValues.h"
#include "ui/root/paths/Styles.h"

void ShaderGlobalColorCtl::InitGlobalColorConfig(float fov_min, float fov_max, std::string_view fov_min_color,
                                                 std::string_view fov_max_color) {
  m_fov_min = fov_min;
  m_fov_max = fov_max;
  m_fov_min_color = UiRoot::ReadColour(fov_min_color);
  m_fov_max_color = UiRoot::ReadColour(fov_max_color);
}

void ShaderGlobalColorCtl::OnFrame() {
  if (!m_camera) return;
  const float range = m_fov_max - m_fov_min;
  // With the default range of 2 to 6, a view of 3 gives 0.25 and a grey of 0.85.
  const float rate = range == 0 ? 0 : std::clamp((m_camera->fieldOfView - m_fov_min) / range, 0.0f, 1.0f);
  const Engine::Colour colour = Engine::Colour::Lerp(m_fov_min_color, m_fov_max_color, rate);
  if (colour == m_color) return;
  m_color = colour;
  Publish();
}

void ShaderGlobalColorCtl::Publish() const {
  Engine::ShaderGlobals::Values().SetColour("GlobalColor", m_color);
}
