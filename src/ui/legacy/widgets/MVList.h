#pragma once

#include <string>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "ui/legacy/widgets/PooledItems.h"
#include "ui/widgets/MissingPart.h"

class RenderContainer;

namespace Legacy {

// What the simple list and the option list share. Each refresh fills a node for every pending item, lays the panel out,
// and hands the panel's size on to the widget's own container.
class PlainList : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<PlainList>& type);

  Engine::Ref<Engine::Node> m_objects_panel_trans;  // holds the templates and the shown items
  // What an editor shows in a preview of the list.
  std::string m_editor_item_str_list;

  // Adds an item for each value, to be shown by the next UpdateView. `name` is a template below the panel;
  // `callback(node, value, index)` fills each item, with an index from 0.
  void AddItems(std::string name, ItemValues data_list, Widgets::SetItemFunc callback);
  // Shows the items that were added since the last call, in place of those before.
  void UpdateView();
  // What an editor shows in a preview of the list.
  void SetEditorItems(std::string_view text);
  // Adds the items of the preview, in place of those that wait for the next UpdateView.
  void UseEditorItems(Widgets::SetItemFunc callback);

 protected:
  virtual Engine::Vector2 SizeWhenEmpty(Engine::Vector2 laidOut) const = 0;
  virtual void Finish(RenderContainer& own, const RenderContainer& content) = 0;

  PooledItems<> m_items{*this};

 private:
  void FillItems();
  void LayOut();

  Widgets::MissingPart m_missing;
};

}  // namespace Legacy

// A list that doesn't scroll, laid out by its containers.
class MVList final : public Legacy::PlainList {
 public:
  static void Describe(Engine::TypeInfo<MVList>& type);

  bool m_auto_width = false;  // the list shrinks to its widgets and centres them

  // Destroys the items that are shown.
  void ClearAllItems();

  void OnDestroyed() override { DestroyNodes(); }

 private:
  Engine::Vector2 SizeWhenEmpty(Engine::Vector2 laidOut) const override { return {laidOut.x, 0}; }
  void Finish(RenderContainer& own, const RenderContainer& content) override;
  void DestroyNodes();
};

// Up to five options, placed by the table of offsets for their number.
class MVSelect final : public Legacy::PlainList {
 public:
  static void Describe(Engine::TypeInfo<MVSelect>& type);

  // Where the options lie in the panel when there are one, two, three, four or five.
  std::vector<Engine::Vector3> offset_list_1, offset_list_2, offset_list_3, offset_list_4, offset_list_5;

  // From "x:y:z,x:y:z" in whole numbers; other entries are skipped.
  void SetOffsetListData(int32_t count, std::string_view text);

 private:
  Engine::Vector2 SizeWhenEmpty(Engine::Vector2 /*laidOut*/) const override { return {}; }
  void Finish(RenderContainer& own, const RenderContainer& content) override;
  std::vector<Engine::Vector3>* OffsetsFor(int64_t count);
};
