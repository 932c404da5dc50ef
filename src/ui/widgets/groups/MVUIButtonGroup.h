#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ui/widgets/IMoveActive.h"
#include "ui/widgets/pool/MVUIPool.h"

class MVUIStatus;
class MVUITabGroup;

// Buttons of which one is selected, by a click or by its node's name. Each is a tab group with a tab for either look.
// The first button is selected when the group is created.
class MVUIButtonGroup final : public Engine::Component, public IMoveActive {
 public:
  static constexpr const char* TAB_SELECTED = "selected_tab_status";
  static constexpr const char* TAB_UNSELECTED = "unselect_tab_status";

  static void Describe(Engine::TypeInfo<MVUIButtonGroup>& type);

  std::vector<Engine::Ref<MVUITabGroup>> buttonList;

  const std::string& SelectBtn() const { return m_selectedBtn; }
  // An unknown name is an error line; no button looks selected then, and SelectBtn stays.
  void SetSelectButton(std::string btnName);
  void BindTabGroup(Engine::Node& itemObj);

  void OnCreated() override;

 private:
  void OnClickButton(Engine::Node* button);

  std::string m_selectedBtn;
};

// The same for buttons that have named statuses, and that are made from the group's children as templates.
//
// "red:sell,buy" makes "sell_group_btn" from the child "red_tab_group" and "buy_group_btn" from the first child. A static
// group is built once, when its window is generated, and answers clicks; a dynamic one is built anew by each SetItem.
class MVUIButtonGroup2 final : public Engine::Component {
 public:
  enum class Direction : int32_t { Horizontal, Vertical };

  static void Describe(Engine::TypeInfo<MVUIButtonGroup2>& type);

  bool expand = false;  // the buttons share the group's width or height
  Direction dir = Direction::Horizontal;
  std::vector<Engine::Ref<MVUIStatus>> buttonList;
  bool isStatic = false;
  std::string itemStr;

  const std::string& SelectBtn() const { return m_selectedBtn; }
  void SetSelectButton(std::string btnName);
  void BindStatus(Engine::Node& itemObj);
  void SetStaticItem(std::string_view items);
  void SetItem(std::string_view items);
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
