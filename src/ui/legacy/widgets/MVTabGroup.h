#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/MissingPart.h"

// Shows those of its nodes that have a given name, and hides the others.
class MVTabGroup final : public Engine::Component {
 public:
  // The two tabs of a button.
  static constexpr std::string_view kSelected = "selected_tab_status", kUnselected = "unselect_tab_status";

  static void Describe(Engine::TypeInfo<MVTabGroup>& type);

  // The tabs. They are chosen by the names of their nodes.
  std::vector<Engine::Ref<Engine::Node>> m_trans_list;
  Engine::Listeners<Engine::Node*> clickAction;  // before the click message of its node's handle is sent
  bool m_under_controller = false;               // another component chooses the tab, so previews leave it alone
  std::string ActiveTabName;                     // empty when the last name matched no tab
  // The tab that an editor shows in a preview.
  std::string m_editor_active_name;

  void Active(std::string_view name);      // with all below the tab
  void ActiveSelf(std::string_view name);  // only the tab's own flag

  void SetEditorActiveName(std::string_view name);  // without the ending "_tab_status"; empty is the first tab
  // Shows the tab of the preview.
  void UseEditorActiveName() { Active(m_editor_active_name); }
  // Lays each tab out once, and then shows the tab of the preview.
  void UpdateTabGroup();

  void OnHandleClick() { clickAction(&GetNode()); }

  void OnStart() override;

 private:
  void Switch(std::string name, void (*show)(Engine::Node&, bool));
};

// Keeps one button of a row selected. The button "bag_group_btn" has an MVTabGroup for its two looks, and brings up the
// tab "bag_tab_status" of each linked group. The buttons are taken once, and the first one is then selected.
class MVButtonGroup final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVButtonGroup>& type);

  std::vector<Engine::Ref<Engine::Node>> m_trans_list;
  std::vector<Engine::Ref<MVTabGroup>> m_tab_group_list;
  int32_t sound_type = 0;  // only kept

  void Init();
  // Selects a button, given by itself or by its name, and brings up its tabs.
  void Click(std::string name);
  void Click(Engine::Node& button) { Click(button.Name()); }

  void OnEnabled() override { Init(); }

 private:
  Engine::Dictionary<std::string, Engine::Ref<MVTabGroup>> m_btn_dict;
  Widgets::MissingPart m_missing;
};
