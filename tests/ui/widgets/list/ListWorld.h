/*
 * Builds the window, list and templates that the list tests share, and records which indices the
 * list fills. MakeList comes first, since the other members read what it sets up; a repeated call
 * replaces `list` here and in scripts.
 */
#pragma once

#include "core/text/Parameters.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/list/MVUIListView.h"

// A list view with a viewport of 300 × 600, known to scripts as `list`. Its callback 0 names a node "[data]template".
class ListWorld : public WidgetWorld {
 protected:
  void MakeList(const std::string& settings = "direction='Vertical'",
                const std::string& templates = "<Node name='row' size='300 100'><Image/></Node>",
                const std::string& viewSettings = "") {
    const Node* window =
        Build("<Node name='Mail_uiwindow' size='1334 750'><MVUIWindow/><ViewBaseLua " + viewSettings +
              "/><Node name='list' size='300 600'><RectangleMask/><MVUIListView content='list/content' " + settings +
              "/><Node name='content'>" + templates + "</Node></Node></Node>");
    list = window->GetBelow<MVUIListView>();
    list->Draggable(true);
    // It has to be the first callback that is registered, because tests refer to it as 0.
    list->AddSetItemFunc([this](Node* node, Engine::Value data, int32_t index) {
      node->SetName(AddParam(data) + node->Name());
      filled.push_back(index);
    });
    world.SetGlobal("list", list);
    world.Step();
  }

  // Gives null for a row without a node; an index past the end throws.
  Node* NodeOf(int32_t index) const { return list->Items().at(index)->trans; }
  std::vector<int32_t> TakeFilled() { return std::exchange(filled, {}); }
  // Both ends are included.
  static std::vector<int32_t> Range(int32_t first, int32_t last) {
    std::vector<int32_t> numbers;
    for (int32_t i = first; i <= last; ++i) numbers.push_back(i);
    return numbers;
  }

  Engine::Ref<MVUIListView> list;
  std::vector<int32_t> filled;
};
