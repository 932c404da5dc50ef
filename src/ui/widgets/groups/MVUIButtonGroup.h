#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "ui/widgets/IMoveActive.h"
#include "ui/widgets/pool/MVUIPool.h"

class MVUIStatus;
class MVUITabGroup;

// Buttons of which one is selected, by a click or by its node's name. Each is a tab group with a tab for either look,
// "selected_tab_status" and "unselect_tab_status". The first button is selected when the group is created.
class MVUIButtonGroup final : public Engine::Component, public IMoveActive {
 public:
  static constexpr const char* TAB_SELECTED = "selected_tab_status";
  static constexpr const char* TAB_UNSELECTED = "unselect_tab_status";

  static void Describe(Engine::TypeInfo<MVUIButtonGroup>& type);

  // The buttons. Each is a tab group with the tabs "selected_tab_status" and "unselect_tab_status".
  std::vector<Engine::Ref<MVUITabGroup>> buttonList;

  // The name of the selected button's node.
  const std::string& SelectBtn() const { return m_selectedBtn; }
  // An unknown name is an error line; no button looks selected then, and SelectBtn stays.
  void SetSelectButton(std::string btnName);
  // Adds a button to the group, by its node, which needs a tab group.
  void BindTabGroup(Engine::Node& itemObj);

  void OnCreated() override;

 private:
  void OnClickButton(Engine::Node* button);

  std::string m_selectedBtn;
};

// Buttons of which one is selected, and which have named statuses. They are made from the group's children as
// templates.
//
// "red:sell,buy" makes "sell_group_btn" from the child "red_tab_group" and "buy_group_btn" from the first child. A
// static group is built once, when its window is generated, and answers clicks; a dynamic one is built anew by each
// SetItem.
class MVUIButtonGroup2 final : public Engine::Component {
 public:
  // Along which axis the buttons share the group's size.
  enum class Direction : int32_t { Horizontal, Vertical };

  static void Describe(Engine::TypeInfo<MVUIButtonGroup2>& type);

  bool expand = false;  // the buttons share the group's width or height
  // With `expand`, whether the buttons share the group's width or its height. Their layout places them.
  Direction dir = Direction::Horizontal;
  // The buttons, as they are now.
  std::vector<Engine::Ref<MVUIStatus>> buttonList;
  // The buttons are made once, with the window, and `itemStr` says which.
  bool isStatic = false;
  // The buttons of a static group, such as "red:sell,buy".
  std::string itemStr;

  // The name of the selected button's node, such as "sell_group_btn".
  const std::string& SelectBtn() const { return m_selectedBtn; }
  // Selects a button by the name of its node, such as "sell_group_btn". An unknown name logs an error.
  void SetSelectButton(std::string btnName);
  // Adds a button to the group, by its node, which needs statuses.
  void BindStatus(Engine::Node& itemObj);
  // Makes the buttons of a static group, in the form that SetItem takes.
  void SetStaticItem(std::string_view items);
  // Makes the buttons anew: "red:sell,buy" gives "sell_group_btn" like the template "red_tab_group", and
  // "buy_group_btn" like the first template.
  void SetItem(std::string_view items);
  // Lays the buttons out anew after a change of the group's size.
  void UpdateView();

  void OnCreated() override;

 private:
  struct PooledButton {
    std::string key;
    Engine::Ref<Engine::Node> node;
  };

  bool CheckTemplates();
  void AddButton(Engine::Node& button, std::string_view name);
  void Expand();
  void SelectFirst();
  void OnClickButton(Engine::Node* button);

  std::optional<MVUIPool> m_pool;
  std::vector<PooledButton> m_pooledButtons;
  std::string m_defaultItemName;
  int32_t m_templateNum = 0;
  std::string m_selectedBtn;
};
