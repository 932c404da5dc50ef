/*
 * Makes the path editing tool known to the class registry. Its Describe exposes the graph's lists,
 * the selection, the mouse handlers, Save and FilePath, so scripts can edit as the mouse does;
 * m_input stays out of the description.
 */
#include "devtools/module.h"

#include "devtools/Describing.h"
#include "devtools/grapheditor/MainCityPersonPathEditTool.h"
#include "engine/content/Template.h"
#include "engine/render/Camera.h"

void MainCityPersonPathEditTool::Describe(Engine::TypeInfo<MainCityPersonPathEditTool>& type) {
  using C = MainCityPersonPathEditTool;
  Engine::DescribeFields<&C::point_list_root, &C::point_prefab, &C::vec_pos_list, &C::line_pos1_list,
                         &C::line_pos2_list>(type);
  Engine::DescribeState<&C::camera, &C::last_click_go>(type);
  DevTools::DescribeMethods<&C::OnClick, &C::OnDoubleClick, &C::OnDrag, &C::OnScroll, &C::Save, &C::FilePath>(type);
}

void DescribeGraphEditor(Engine::ClassRegistry& registry) {
  registry.Add<MainCityPersonPathEditTool>();
}
