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
  if (!m_camera || m_camera->fieldOfView == m_last_fov) return;
  m_last_fov = m_camera->fieldOfView;
  const float range = m_fov_max - m_fov_min;
  const float rate = range == 0 ? 0 : std::clamp((m_last_fov - m_fov_min) / range, 0.0f, 1.0f);
  if (rate == m_color_rate) return;
  m_color_rate = rate;
  m_color = Engine::Colour::Lerp(m_fov_min_color, m_fov_max_color, rate);
  Publish();
}

void ShaderGlobalColorCtl::Publish() const {
  Engine::ShaderGlobals::Values().SetColour("GlobalColor", m_color);
}
