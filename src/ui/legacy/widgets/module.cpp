/*
 * Describes the legacy widgets to the type system, so that their fields and methods can be reached
 * by name. Each Describe fills the type information of one class, and DescribeLegacyWidgets then
 * hands the classes to the registry. DescribeFields takes member pointers without a text, whereas
 * the chained Field, State, Property and Method calls spell the name out. Such a text doesn't
 * follow when a C++ member is renamed. Where a member can't be bound as it stands, a small lambda
 * adapts it.
 */
#include "ui/legacy/module.h"

#include "engine/values/Fields.h"
#include "engine/values/TypeInfo.h"
#include "ui/legacy/widgets/Bars.h"
#include "ui/legacy/widgets/MVDrag.h"
#include "ui/legacy/widgets/MVGrid.h"
#include "ui/legacy/widgets/MVList.h"
#include "ui/legacy/widgets/MVMarquee.h"
#include "ui/legacy/widgets/MVReward.h"
#include "ui/legacy/widgets/MVTabGroup.h"
#include "ui/legacy/widgets/MVViewDoc.h"
#include "ui/legacy/widgets/RestoreGrayColor.h"
#include "ui/legacy/widgets/Reward.h"

using Engine::DescribeFields;
using Engine::Pick;
using Engine::TypeInfo;

void Legacy::PlainList::Describe(TypeInfo<PlainList>& type) {
  using T = PlainList;
  DescribeFields<&T::m_objects_panel_trans, &T::m_editor_item_str_list>(type);
  // Defaults belongs to the method registered just before it, here AddItems and further down
  // UseEditorItems. A new Method line must not come between a method and its Defaults.
  type.Method<&T::AddItems>("AddItems")
      .Defaults(nullptr)
      .Method<&T::UpdateView>("UpdateView")
      .Method<&T::SetEditorItems>("SetEditorItems")
      .Method<&T::UseEditorItems>("UseEditorItems")
      .Defaults(nullptr);
}

void MVList::Describe(TypeInfo<MVList>& type) {
  // AddItems, UpdateView and the editor methods come with the base's description, so only what the
  // list adds itself is named here.
  type.Base<PlainList>().Field<&MVList::m_auto_width>("m_auto_width").Method<&MVList::ClearAllItems>("ClearAllItems");
}

void MVSelect::Describe(TypeInfo<MVSelect>& type) {
  using T = MVSelect;
  type.Base<PlainList>().Method<&T::SetOffsetListData>("SetOffsetListData");
  // The five lists are separate fields, so a sixth would need its own entry.
  DescribeFields<&T::offset_list_1, &T::offset_list_2, &T::offset_list_3, &T::offset_list_4, &T::offset_list_5>(type);
}

void MVGrid::Describe(TypeInfo<MVGrid>& type) {
  using T = MVGrid;
  DescribeFields<&T::m_objects_panel_trans, &T::m_grid_root_trans, &T::m_grid_pool_root, &T::m_col_num, &T::m_interlace,
                 &T::m_cell_tb_padding, &T::m_row_min_height, &T::m_row_width, &T::m_highlight_row_idx, &T::m_col_style,
                 &T::m_editor_rhl, &T::m_editor_row_num>(type);
  // The two column widths lie inside m_columns, so lambdas fetch them from the grid at each read.
  // The lambdas for the two row names take no grid, as those names are the same for all grids.
  // CalColsWidthByColstyle takes no count from its caller: with m_col_num at 4 it computes the
  // widths for 4 columns.
  type.State<&T::m_last_col_num>("m_last_col_num")
      .ExtensionProperty<[](T& grid) { return grid.m_columns.firstWidth; }>("m_first_col_width")
      .ExtensionProperty<[](T& grid) { return grid.m_columns.otherWidth; }>("m_other_col_width")
      .Property<[] { return grid_row_item_name; }>("grid_row_item_name")
      .Property<[] { return grid_row_line_name; }>("grid_row_line_name")
      .Method<&T::AddItems>("AddItems")
      .Defaults(nullptr, nullptr)
      .Method<&T::UpdateView>("UpdateView")
      .Method<&T::SetEditorItems>("SetEditorItems")
      .Method<&T::UseEditorItems>("UseEditorItems")
      .Method<&T::ProcessCellDefaultStyle>("ProcessCellDefaultStyle")
      .Method<&T::GetCellPositoin>("GetCellPositoin")
      .Extension<[](T& grid) { grid.CalColsWidthByColstyle(grid.m_col_num); }>("CalColsWidthByColstyle");
}

void MVMarquee::Describe(TypeInfo<MVMarquee>& type) {
  using T = MVMarquee;
  DescribeFields<&T::m_objects_panel_trans, &T::m_editor_data, &T::m_editor_item_str_list, &T::m_editor_item_param>(
      type);
  // Both defaults, nullptr and false, are for AddItems; the other methods have none.
  type.Method<&T::AddItems>("AddItems")
      .Defaults(nullptr, false)
      .Method<&T::UpdateView>("UpdateView")
      .Method<&T::SetActiveIndex>("SetActiveIndex")
      .Method<&T::SetEditorItems>("SetEditorItems")
      .Method<&T::UseEditorItems>("UseEditorItems");
}

void MVProgress::Describe(TypeInfo<MVProgress>& type) {
  type.Method<&MVProgress::UpdateView>("UpdateView");
}

void MVProgressStepBar::Describe(TypeInfo<MVProgressStepBar>& type) {
  using T = MVProgressStepBar;
  type.Field<&T::m_value_list>("m_value_list").Method<&T::UpdateView>("UpdateView");
}

void MVPercent::Describe(TypeInfo<MVPercent>& type) {
  using T = MVPercent;
  DescribeFields<&T::m_select_index, &T::m_chance_list, &T::m_count, &T::m_editor_count, &T::m_editor_chance_list,
                 &T::m_editor_select_index>(type);
  type.Method<&T::SetData>("SetData")
      .Method<&T::SetEditorData>("SetEditorData")
      .Method<&T::UseEditorData>("UseEditorData")
      .Method<&T::UpdateView>("UpdateView");
}

void Reward::Describe(TypeInfo<Reward>& type) {
  using T = Reward;
  // Reward is plain data that scripts may create themselves, hence the constructor. A new one
  // starts with the values in the struct, such as 0 for m_num and false for the flags.
  type.Constructor<>();
  DescribeFields<&T::m_type, &T::m_id, &T::m_num, &T::m_rate, &T::m_name, &T::m_desc, &T::m_price, &T::m_icon_name,
                 &T::m_big_icon_name, &T::m_dispaly_order, &T::m_level, &T::m_quality_icon, &T::m_purple_price,
                 &T::m_is_advance, &T::m_is_chest, &T::m_chest_icon_name, &T::m_chest_quality_name, &T::m_show_dialog,
                 &T::m_big_icon, &T::m_special_gem>(type);
}

void MVReward::Describe(TypeInfo<MVReward>& type) {
  using T = MVReward;
  // The pair of defaults here is UpdateView's, not Init's or GetDepth's.
  type.Field<&T::scale>("scale")
      .State<&T::m_trans_callback>("m_trans_callback")
      .State<&T::m_clk_callback>("m_clk_callback")
      .Method<&T::Init>("Init")
      .Method<&T::GetRewardSizeByType>("GetRewardSizeByType")
      .Method<&T::UpdateView>("UpdateView")
      .Defaults(nullptr, nullptr)
      .Method<&T::GetDepth>("GetDepth")
      .Method<&T::OnHandleClick>("OnHandleClick");
}

void MVTabGroup::Describe(TypeInfo<MVTabGroup>& type) {
  using T = MVTabGroup;
  DescribeFields<&T::m_trans_list, &T::m_under_controller, &T::m_editor_active_name>(type);
  type.State<&T::clickAction>("clickAction")
      .State<&T::ActiveTabName>("ActiveTabName")
      .Method<&T::Active>("Active")
      .Method<&T::ActiveSelf>("ActiveSelf")
      .Method<&T::SetEditorActiveName>("SetEditorActiveName")
      .Method<&T::UseEditorActiveName>("UseEditorActiveName")
      .Method<&T::UpdateTabGroup>("UpdateTabGroup");
}

void MVButtonGroup::Describe(TypeInfo<MVButtonGroup>& type) {
  using T = MVButtonGroup;
  DescribeFields<&T::m_trans_list, &T::m_tab_group_list, &T::sound_type>(type);
  // Click is overloaded, so &T::Click alone would be ambiguous, and Pick selects one by its
  // signature. Both go by the same name, one taking a button's text and the other a node.
  type.Method<&T::Init>("Init")
      .Method<Pick<void(std::string)>(&T::Click)>("Click")
      .Method<Pick<void(Engine::Node&)>(&T::Click)>("Click");
}

void MVDrag::Describe(TypeInfo<MVDrag>& type) {
  using T = MVDrag;
  type.Field<&T::CanCallBackDistance>("CanCallBackDistance")
      .State<&T::DragLeftCallback>("DragLeftCallback")
      .State<&T::DragRightCallback>("DragRightCallback")
      .Method<&T::SetCallback>("SetCallback")
      .Method<&T::OnPress>("OnPress")
      .Method<&T::OnDrag>("OnDrag");
}

void MVViewDoc::Describe(TypeInfo<MVViewDoc>& type) {
  using T = MVViewDoc;
  // GetIdList goes through a lambda because its result is turned into an Engine::Array of int32_t,
  // built anew on each call.
  type.Field<&T::m_doc>("m_doc")
      .Method<&T::Init>("Init")
      .Extension<[](T& view) { return Engine::Array<int32_t>(view.GetIdList()); }>("GetIdList")
      .Method<&T::SetTexts>("SetTexts");
}

void RestoreGrayColor::Describe(TypeInfo<RestoreGrayColor>& type) {
  // TryInit and Show stay out of the description. Reset may be called before SetGray, since Show
  // collects the widgets first and then merely sets the colours they already have.
  type.Method<&RestoreGrayColor::SetGray>("SetGray").Method<&RestoreGrayColor::Reset>("Reset");
}

// A new widget needs a line here as well as its Describe. PlainList stands ahead of MVList and
// MVSelect, which name it as their base.
void DescribeLegacyWidgets(Engine::ClassRegistry& registry) {
  registry.Add<Legacy::PlainList>();
  registry.Add<MVList>();
  registry.Add<MVSelect>();
  registry.Add<MVGrid>();
  // The grid's nested type is registered in its own right, next to the grid.
  registry.Add<MVGrid::ADAPTER_TYPE>();
  registry.Add<MVMarquee>();
  registry.Add<MVProgress>();
  registry.Add<MVProgressStepBar>();
  registry.Add<MVPercent>();
  registry.Add<Reward>();
  registry.Add<MVReward>();
  registry.Add<MVTabGroup>();
  registry.Add<MVButtonGroup>();
  registry.Add<MVDrag>();
  registry.Add<MVViewDoc>();
  registry.Add<RestoreGrayColor>();
}
