#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Camera;
class Font;
class Sprite;
struct PointerEvent;
}  // namespace Engine
class WindowCache;

// The root of the UI: the canvas on which all windows lie, and the camera that draws it over the scene.
//
//   MVUIManager
//     UICamera
//     BaseComponents    far off the screen; generated UI is made of copies of its children
//     Closed            the view layers, back to front; scripts replace the list with their own
//     Loading
//       Bag_uiwindow    a window, made from the template of that name and kept in the cache while it is hidden
//
// Instance and Init make the root. It outlives a reload with its layers and windows, which are only hidden.
class MVUIManager : public Engine::Component {
 public:
  static constexpr std::string_view WINDOW_END = "_uiwindow";

  static inline int32_t width = 0, height = 0;  // of the screen in UI units, as it was when the root was made
  static inline bool hasEventCurFrame = false;  // a click on the UI was handled in this frame

  static MVUIManager* Instance();
  static std::string_view Name() { return "MVUIManager"; }
  // Builds the base templates and the window cache, once. The callback runs when that is done.
  static void Init(Engine::Callback<void()> onCompleted = {});
  static void UnInit();  // hides all windows

  // Null while there is no root.
  static Engine::Node* root();
  static Engine::Camera* uiCamera();
  static Engine::Sprite* noneSprite();
  static Engine::Font* defaultFont();
  static Engine::Font* LoadFont(std::string_view name);  // the default one for an empty name
  static float UIScale();                                // world units for each UI unit
  static Engine::Vector2 GetSafeScreenSize();            // in UI units, without the notch on either side

  // Below the parent, or below the root without one: at its place, unscaled, in the root's engine layer.
  static void AddChild(Engine::Node* node, Engine::Node* parent = nullptr);
  // A copy of a base template, of the size 0. T is Image, RawImage, Text, MVUIImgText or RectangleMask; Node gives a
  // bare rectangle. Null, with an error line, for any other class and before Init.
  template <class T>
  static T* CreateElement(Engine::Node* parent = nullptr) {
    Engine::Node* copy = CopyBaseTemplate(Engine::ClassOf<T>(), parent);
    if constexpr (std::is_same_v<T, Engine::Node>) {
      return copy;
    } else {
      return copy ? copy->Get<T>() : nullptr;
    }
  }
  static bool IsUISysObject(Engine::Node* node);  // the camera, the base templates or the style pool
  static void DestroyAll(bool atOnce);            // all other children of the root

  // One call of OnLoadLateUpdate after this frame's late updates. Throws ArgumentError for what is no ILoadLateUpdate.
  static void AddLastLateUpdate(Engine::Component* object);
  static void RemoveLastLateUpdate(Engine::Component* object);

  // View layers are known by their index in the list; one outside it throws RangeError. Layers that stay in the list
  // keep their windows. A name that is listed twice throws DuplicateKey, and nothing changes.
  static void InitViewLayer(const std::vector<std::string>& names);
  static Engine::Node* CreateViewLayer(int32_t engineLayer, std::string_view name, std::string_view sortingLayerName,
                                       Engine::Node* parent);
  static void SetViewLayer(Engine::Node* node, int32_t layer);
  static int32_t GetViewLayerByName(std::string_view name);  // 0 for an unknown one
  static int32_t GetViewLayer(Engine::Node* node);           // by the node's name; 0 for an unknown one
  static Engine::Node* GetViewTrans(std::string_view plugin);
  static std::vector<Engine::Node*> GetAllLayerTrans();

  // The MVUIWindow of the cached window, moved in front of its siblings. With `force` a missing window is loaded, hidden
  // and announced to its plugin by "action_init"; the caller shows it. An empty key is the plugin's name with WINDOW_END.
  static Engine::Component* CreateWindow(std::string_view plugin, bool force, std::string_view key, int32_t layer);
  static Engine::Node* GetWindow(std::string_view key);
  static void RemoveWindow(std::string_view key);
  // The cache, null before Init, and its hooks; see WindowCache.
  static std::shared_ptr<WindowCache>& s_window_pool();
  static void WindowPoolInit();  // forgets all windows without destroying them
  static void WindowPreAddCallback();
  static bool WindowCanRemove(std::string_view key, Engine::Node* window);
  static bool IsWhiteListWindow(std::string_view key);
  static void WindowRemove(std::string_view key, Engine::Node* window);

  // True from a touch that began on the UI until all touches have ended, and in the frame of a click. Ask every frame.
  static bool IsOverUI();
  static Engine::Vector2 GetTouchScreenPos();  // of the first touch, or where that was last seen
  static Engine::Dictionary<int32_t, Engine::PointerEvent>& PointerData();
  static Engine::Camera* MapUGUICamera();

  void OnStart() override { Init(); }
  void OnLateFrame() override { hasEventCurFrame = false; }
  void OnQuitting() override;

  static void Describe(Engine::TypeInfo<MVUIManager>& type);

 private:
  static void CreateRoot();
  static Engine::Node* CopyBaseTemplate(const Engine::ClassInfo& kind, Engine::Node* parent);
  // Null when the layer's node is gone.
  static Engine::Node* LayerNode(int32_t layer);
  void CreateBaseTemplates();

  Engine::Dictionary<const Engine::ClassInfo*, Engine::Ref<Engine::Node>> m_baseComponents;
  bool m_inited = false, m_initing = false;
  Engine::Listeners<> m_onInitCompleted;
  Engine::Ref<Engine::Camera> m_uiCamera;
  Engine::Ref<Engine::Font> m_defaultFont;
  Engine::Ref<Engine::Sprite> m_noneSprite;
  Engine::Ref<Engine::Component> m_lifeLast;
};
