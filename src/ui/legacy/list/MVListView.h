#pragma once

#include "ui/legacy/EditorItems.h"
#include "ui/legacy/list/VirtualList.h"
#include "ui/legacy/scroll/MVScrollView.h"
#include "ui/legacy/scroll/MVScrollView2.h"

namespace Legacy {

// For script calls with something else than a flag.
void ReportUntypedListUpdate(const Engine::Value* rePosition, const Engine::Value* needAnim);

// A scroll view whose content is a VirtualList. The children of the content panel are the templates of its items.
template <class View>
class ListIn : public View {
 public:
  // What an editor shows in a preview of the list.
  std::string m_editor_item_str_list;

  VirtualList& List() { return m_list; }

  // What an editor shows in a preview of the list: "1:3,2" is three of the first template and one of the second.
  void SetEditorItems(std::string_view text) {
    m_editor_item_str_list = EditorItemsOrDefault(text, this->m_objects_panel_trans);
  }
  // Adds the items of the preview, in place of those that wait for the next UpdateView.
  void UseEditorItems(VirtualList::FillFunc callback) { m_list.StageEditorItems(m_editor_item_str_list, callback); }

  void UpdateView(bool re_position) override { m_list.UpdateView(re_position, false); }
  void UpdateViewUntyped(const Engine::Value& re_position) override {
    ReportUntypedListUpdate(&re_position, nullptr);
    UpdateView(!re_position.IsNull());
  }
  bool CanPreviewTrans() override { return this->m_can_preview_trans; }
  bool PreviewTrans(std::string_view trans_name, bool immediate, VirtualList::Action finished,
                    float /*offset*/) override {
    return m_list.PreviewTrans(trans_name, immediate, std::move(finished), {});
  }
  int32_t GetMaxIdxInScreen(Engine::Vector2 border) const { return m_list.GetMaxIdxInScreen(border); }

  void OnLateFrame() override { m_list.LateFrame(); }
  void OnDestroyed() override { m_list.End(); }

 protected:
  explicit ListIn(VirtualList::Traits traits) : m_list(*this, traits) {}

  void Prepare() override {
    View::Prepare();
    m_list.Start();
  }
  Engine::Bounds GetObjectsPanelBounds() override { return m_list.CalculateItemsBounds(); }

 private:
  VirtualList m_list;
};

}  // namespace Legacy

// The list view that moves a camera.
class MVListView final : public Legacy::ListIn<MVScrollView> {
 public:
  static void Describe(Engine::TypeInfo<MVListView>& type);
  MVListView();

  // Called at each step of a drag with whether the item at an index (from 0) is in view. It replaces the function
  // before it, but then runs once more at each step; nil takes that back.
  void SetDragInViewCallback(int32_t idx, Engine::Callback<void(bool)> callback);

 private:
  void OnDragStep() { List().CheckDragInView(); }
};

// The list view that moves a clipping panel. A drag on an item scrolls it, too, but the functions of SetPressCallback,
// SetDragInViewCallback, SetDragTopCallback and SetDragBottomCallback only hear of presses and drags on the drag node
// itself.
class MVListView2 final : public Legacy::ListIn<MVScrollView2> {
 public:
  static void Describe(Engine::TypeInfo<MVListView2>& type);
  MVListView2();

  // Called at each step of a drag with whether the item at an index (from 0) is in view. It replaces the function
  // before it, but then runs once more at each step.
  void SetDragInViewCallback(int32_t idx, Engine::Callback<void(bool)> callback);

 private:
  void AddPressListener(PressListener listener) override;
};
