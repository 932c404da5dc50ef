#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/IMoveActive.h"
#include "ui/widgets/MVUIEditorInterface.h"

namespace Engine {
class CanvasGroup;
class Tween;
}  // namespace Engine

// Shows one of its tabs at a time, chosen by the name of its node. A name that no tab has hides them all.
class MVUITabGroup : public Engine::Component, public IMoveActive, public MVUIEditorInterface {
 public:
  using ClickListener = Engine::Callback<void(Engine::Node* group)>;

  static void Describe(Engine::TypeInfo<MVUITabGroup>& type);

  // The tabs. They are chosen by the names of their nodes.
  std::vector<Engine::Ref<Engine::Node>> tabList;
  // The tab that an editor shows in a preview.
  std::string editorActiveTabName;
  // The name of the tab that was shown last, also after a name that no tab has, which only an MVUIAlphaTabGroup takes
  // over. MVUINew.SetTab chooses another.
  const std::string& ActiveTabName() const { return m_activeTabName; }

  // Makes all children of the group's node its tabs.
  virtual void AddAllChildAsTab();
  // Shows the tab of that name with all below it and hides the others. A name that no tab has hides them all.
  virtual void Active(std::string tabName) { ActiveTab(tabName, true); }
  // Like Active, but nodes below the tab that were hidden for themselves stay hidden.
  void ActiveSelf(std::string tabName) { ActiveTab(tabName, false); }
  // As Active, but tabs that are moved away keep their room in the layout.
  void ActiveButtonGroupTab(std::string tabName);

  // Calls the function with the group's node at each tap on the group, when its node has an MVUIEvent.
  void AddOnClickTabListener(ClickListener onClickTab) { m_onTabClickedCallback.Add(std::move(onClickTab)); }
  // Removes a function that AddOnClickTabListener was given.
  void RemoveOnClickTabListener(const ClickListener& onClickTab) { m_onTabClickedCallback.Remove(onClickTab); }

  void OnCreated() override;

 protected:
  std::string m_activeTabName;

 private:
  void ActiveTab(const std::string& tabName, bool allActive);
  static void MoveTab(Engine::Node& tab, Engine::Vector3 home, bool isShown);
  template <class Switch>
  void SwitchTabs(const std::string& tabName, const Switch& switchTab);

  // Where the tabs stood before the first switch, if they are moved away. Saved and copied groups carry it, since some
  // of their tabs are found off the screen.
  std::vector<Engine::Vector3> m_homes;
  Engine::Listeners<Engine::Node*> m_onTabClickedCallback;
};

// A tab group whose switch takes time.
class MVUIAnimatedTabGroup : public MVUITabGroup {
 public:
  using Action = Engine::Callback<void()>;

  static void Describe(Engine::TypeInfo<MVUIAnimatedTabGroup>& type);

  // The seconds that the other tabs take to disappear, and then the new one to appear.
  float animDuration = 0.3f;

  void Active(std::string tabName) override { Active(std::move(tabName), true, {}, {}); }
  // Shows the tab of that name, at once when `needAnim` is false. The callbacks run when the new tab begins to appear
  // and when it is there; not without an animation, and not when the next switch comes first.
  virtual void Active(std::string tabName, bool needAnim, Action onShowCallBack, Action onEndCallBack) = 0;
};

// Fades the other tabs out, then the chosen one in. All tabs stay active, and only the shown one takes hits.
class MVUIAlphaTabGroup final : public MVUIAnimatedTabGroup {
 public:
  static void Describe(Engine::TypeInfo<MVUIAlphaTabGroup>& type);

  void AddAllChildAsTab() override;
  using MVUIAnimatedTabGroup::Active;
  void Active(std::string tabName, bool needAnim, Action onShowCallBack, Action onEndCallBack) override;

 private:
  std::vector<Engine::CanvasGroup*> CanvasGroups();
  bool IsChosen(const Engine::CanvasGroup& group) const;
  void RestoreRaycasts();

  std::vector<Engine::Ref<Engine::CanvasGroup>> m_canvasGroupList;
  std::shared_ptr<Engine::Tween> m_switchTween;
};

namespace Widgets {

// Makes the tab group on the node's parent show this tab. Nothing without one.
void SetTab(Engine::Node& tab);

}  // namespace Widgets
