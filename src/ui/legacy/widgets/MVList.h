#pragma once

#include <string>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "ui/legacy/widgets/PooledItems.h"
#include "ui/widgets/MissingPart.h"

class RenderContainer;

namespace Legacy {

// What the simple list and the option list share. Each refresh fills a node for every pending item, lays the panel out, and
// hands the panel's size on to the widget's own container.
class PlainList : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<PlainList>& type);

  Engine::Ref<Engine::Node> m_objects_panel_trans;  // holds the templates and the shown items
  std::string m_editor_item_str_list;

  void AddItems(std::string name, ItemValues data_list, Widgets::SetItemFunc callback);
  void UpdateView();
  void SetEditorItems(std::string_view text);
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

  std::vector<Engine::Vector3> offset_list_1, offset_list_2, offset_list_3, offset_list_4, offset_list_5;

  // From "x:y:z,x:y:z"; malformed entries are skipped.
  void SetOffsetListData(int32_t count, std::string_view text);

 private:
  Engine::Vector2 SizeWhenEmpty(Engine::Vector2 /*laidOut*/) const override { return {}; }
  void Finish(RenderContainer& own, const RenderContainer& content) override;
  std::vector<Engine::Vector3>* OffsetsFor(int64_t count);
};
