#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "fightgame/view/panels/LogicModuleIndex.h"
#include "fightgame/view/panels/UIBase.h"

namespace MavoGame {

class Resource;

// A panel's module: it loads the panel's template at the first show, and its Init adds the screen to the instance.
//
//   class ShopModule final : public Widget {
//    public:
//     ShopModule() : Widget(eLM_PanelShop) {}
//     void Init() override { m_ui = GetUI<UIPanelShop>(); }
//     Engine::Ref<UIPanelShop> m_ui;
//   };
//
// Modules are held by shared_ptr, by LayoutMgr or by a script. The instance goes at a reload, at a new load and with
// the module, so a Ref to the screen is null whenever the panel is not loaded. Init runs once for each instance.
class Widget : public std::enable_shared_from_this<Widget> {
 public:
  enum LoadState : int32_t { NotLoaded, Loading, Loaded };  // a failed load counts as loaded, without a screen
  static constexpr float m_maxUpdateTime = 1;

  explicit Widget(LogicModuleIndex index = eLM_None) : m_uiIndex(index) {}
  Widget(const Widget&) = delete;
  Widget& operator=(const Widget&) = delete;
  virtual ~Widget();

  // Shows or hides the panel, which is loaded at the first time. While it loads, the last wish is kept for its end.
  virtual void SetVisible(bool toShow);
  // The panel is shown, whatever its parents are.
  virtual bool IsShow() const { return m_View && m_View->IsShow(); }
  bool IsLoading() const { return curStatus == Loading; }
  virtual Engine::Node* GetRoot();  // the instance's parent
  // Called once the panel has loaded.
  virtual void Init() {}
  virtual void InitData() {}  // at each show, but not while the fight mode itself is loading
  virtual void UnInit();      // at each hide
  // Called in each frame, also while the panel is hidden.
  virtual void UpdateUI(float fTime, float fDTime);
  // Called each second by the UpdateUI of this class while the panel is shown.
  virtual void UpdateUIBySecond(float /*fTime*/, float /*fDTime*/) {}

  // Its number in LogicModuleIndex.
  LogicModuleIndex GetMouduleIdx() const { return m_uiIndex; }
  // Loads the panel anew, and shows it then unless `m_ViewShowStatus` is false.
  void LoadPrefab();
  // Shows and hides the panel once, and calls `done`: also when the template fails, or the panel is hidden meanwhile.
  void Preload(Engine::Callback<void()> done);
  bool IsPreloading() const { return m_isPreloading; }
  void OnReload();  // unloads the panel; the next show loads it again

  // For Init: adds the screen to the instance, unless the template has it with settings, and initialises it.
  // Throws NullReference without an instance.
  template <std::derived_from<UIBase> Screen>
  Screen* GetUI() {
    return static_cast<Screen*>(TakeScreen(m_uiObj->GetOrAdd<Screen>()));
  }
  // The panel's component of that class.
  UIBase* GetUI(std::string_view className);

  // Has no effect.
  void UpdatePanelPos() {}
  // Has no effect.
  int32_t SetEffect(int32_t /*resid*/, Engine::Node* /*pos*/, Engine::Callback<void()> /*playend*/,
                    Engine::Callback<void()> /*loaded*/) {
    return 0;
  }
  // Removes an effect by its handle.
  void DestoryEffect(int32_t hid);
  void ReplaceWithLocalShader(Engine::Node& node);

  static void Describe(Engine::TypeInfo<Widget>& type);

  Engine::Ref<Engine::Node> m_uiObj;
  bool m_bLoaded = false;
  bool m_bLoading = false;                    // only the scripts use it
  Engine::Callback<void()> m_OnOpenCallBack;  // runs once after the next show, also when the template has failed
  Engine::Ref<UIBase> m_View;
  bool m_ViewShowStatus = true;

 protected:
  // A method of this module as a callback that does nothing once the module is gone.
  template <class Module, class... Args>
  Engine::Callback<void(Args...)> WeakCallback(void (Module::*method)(Args...)) {
    return [weak = weak_from_this(), method](Args... args) {
      if (const std::shared_ptr<Widget> self = weak.lock()) (static_cast<Module&>(*self).*method)(args...);
    };
  }

 private:
  struct Load {
    std::shared_ptr<Resource> ui_resource;
  };

  void Show();
  void OnLoaded(const std::shared_ptr<Resource>& resource);
  void Unload();
  UIBase* TakeScreen(UIBase* screen);
  std::string PanelName() const;

  LogicModuleIndex m_uiIndex;
  int32_t curStatus = NotLoaded;
  std::shared_ptr<Load> m_load;  // the answer to a load that is no longer this one is ignored
  bool m_isPreloading = false;
  float m_curUpdateTime = 0;
};

}  // namespace MavoGame
