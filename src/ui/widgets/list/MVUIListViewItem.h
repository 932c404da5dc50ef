#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/values/Vectors.h"
#include "ui/widgets/list/ItemCallbacks.h"
#include "ui/widgets/list/ListedItems.h"

struct MVUIListViewItem;

namespace Widgets {

using ListItem = std::shared_ptr<MVUIListViewItem>;
using ListItems = std::vector<ListItem>;

// What all items of one template name share.
struct ListItemKind {
  std::string itemName;
  Engine::Ref<Engine::Node> templateNode;
  Engine::Vector2 margin;
  ListItems parked;  // the most recently parked one last
};

}  // namespace Widgets

enum class MVUIListViewAnimType : int32_t { None, New, Add, Move, Remove };

// One item of a list view. Most items have no node. Scripts never see these records.
struct MVUIListViewItem {
  Widgets::ListItemKind* kind = nullptr;
  Engine::Value data;
  bool isByIndex = false;  // the data is its position when it was added, which RemoveItems doesn't change
  Widgets::SetItemFunc onSetItem;
  std::string hash;  // tells the same data in two refreshes; empty is none
  Engine::Ref<Engine::Node> trans;

  // In layout space: from the content's corner, x along the rows and y down the list.
  Engine::Vector2 margin;
  Engine::Rectangle rect;
  Engine::Vector2 viewRange;  // its start and end along the scroll axis

  Engine::Vector2 pos, previousPos;  // anchored positions of its node: now, and before an animated refresh
  int32_t displayIndex = 0;          // at which it was last shown or parked
  MVUIListViewAnimType animState = MVUIListViewAnimType::None;
  bool isStaticSize = false;  // it is measured by its template, without a node
  bool isMeasured = false;    // of the others: `rect` has its size, or the one that it is taken to have
  bool hasSetItem = false, hasUpdateLayout = false;
  bool mayHaveGrown = false;  // it was filled since `rect` was compared
  bool isShown = false, inCache = false;

  Widgets::ListedItem Listed() { return {kind->itemName, hash, &data, &trans, hasSetItem, isByIndex}; }
  bool IsAnimating() const { return animState != MVUIListViewAnimType::None; }
};
