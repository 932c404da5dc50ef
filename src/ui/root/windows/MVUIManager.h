#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Dictionary.h"
#include "engine/values/IntVector2.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Camera;
class Font;
class Sprite;
struct PointerEvent;
}  // namespace Engine
class WindowCache;

// The root of the UI: the canvas on which the view layers and their windows lie, and the camera that draws it over the
// scene.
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

  // The screen's size in UI units, as if its height were always that of the design. On a screen squarer than 1.7 to 1
  // the UI has more units in height: GetSafeScreenSize counts those.
  static inline int32_t width = 0, height = 0;
  // A tap on the UI was handled in this frame.
  static inline bool hasEventCurFrame = false;

  // The component on the UI's root node.
  static MVUIManager* Instance();
  // "MVUIManager", the name of the root node.
  static std::string_view Name() { return "MVUIManager"; }
  // Makes the root of the UI and what windows need. The program does so at its start; `onCompleted` runs when that is
  // done.
  static void Init(Engine::Callback<void()> onCompleted = {});
  // Hides all windows.
  static void UnInit();

  // The node on which the view layers with their windows lie, or nil while there is none.
  static Engine::Node* root();
  // The camera that draws the UI, or nil while there is none.
  static Engine::Camera* uiCamera();
  // The empty picture of images that show nothing.
  static Engine::Sprite* noneSprite();
  // The font of texts that name none.
  static Engine::Font* defaultFont();
  // The font of that name; the default one for an empty name.
  static Engine::Font* LoadFont(std::string_view name);
  // World units for each UI unit, to place things of the scene by those of the UI. On a screen squarer than 1.7 to 1,
  // such as a tablet's, the UI's units are smaller than this says.
  static float UIScale();
  // The screen's width and height in UI units, without the notch on either side.
  static Engine::Vector2 GetSafeScreenSize();

  // Puts a node below `parent`, or below the root without one: at its origin, unscaled, and on the UI's engine layer.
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
  // The node belongs to the UI itself: the camera, the base templates or the style pool.
  static bool IsUISysObject(Engine::Node* node);
  // Destroys all children of the root but those of the UI itself, and with them all windows; `atOnce` doesn't wait for
  // the end of the frame.
  static void DestroyAll(bool atOnce);

  // Calls OnLoadLateUpdate of a component once, after this frame's late updates. It must be an ILoadLateUpdate of C++.
  static void AddLastLateUpdate(Engine::Component* object);
  // Takes back what AddLastLateUpdate has asked for.
  static void RemoveLastLateUpdate(Engine::Component* object);

  // Lists the view layers from back to front. Each gets its index from 0. Layers that stay in the list keep their
  // windows. A name that is listed twice is an error, and nothing changes.
  static void InitViewLayer(const std::vector<std::string>& names);
  // Makes a node that fills its parent, to hold windows. InitViewLayer does so for the layers that it lists.
  static Engine::Node* CreateViewLayer(int32_t engineLayer, std::string_view name, std::string_view sortingLayerName,
                                       Engine::Node* parent);
  // Moves a window to a view layer, by its index from 0. An index outside the list is an error.
  static void SetViewLayer(Engine::Node* node, int32_t layer);
  // The index of a view layer, from 0; 0 also for an unknown name.
  static int32_t GetViewLayerByName(std::string_view name);
  // The index of the view layer that a window lies on, from 0; 0 also for an unknown window.
  static int32_t GetViewLayer(Engine::Node* node);
  // The window of a plugin, such as "Bag", whether it is shown or hidden; nil when it doesn't exist.
  static Engine::Node* GetViewTrans(std::string_view plugin);
  // The nodes of all view layers, from back to front, as a table from 1.
  static std::vector<Engine::Node*> GetAllLayerTrans();

  // The MVUIWindow of a plugin's window, moved in front of the others of its layer. With `force` a missing window is
  // made from its template, on the view layer with the index `layer` (from 0, as GetViewLayerByName gives it); one that
  // exists stays on its own. A new one arrives hidden, so fill it and then show it with SetActive. An empty `key` is
  // the plugin's name with "_uiwindow". Nil when there is no such template, or no window and `force` is false.
  static Engine::Component* CreateWindow(std::string_view plugin, bool force, std::string_view key, int32_t layer);
  // The window of a key such as "Bag_uiwindow" from the cache, shown or hidden, or nil.
  static Engine::Node* GetWindow(std::string_view key);
  // Destroys the window of a key such as "Bag_uiwindow" at once, shown or not.
  static void RemoveWindow(std::string_view key);
  // The cache of the windows that exist.
  static std::shared_ptr<WindowCache>& s_window_pool();
  // Makes a new, empty cache. Windows that exist are forgotten and not destroyed.
  static void WindowPoolInit();
  // Destroys the hidden windows with a CountedView when the cache is full, as each new window does.
  static void WindowPreAddCallback();
  // Whether the cache may destroy this window now: it is hidden, and not the chat.
  static bool WindowCanRemove(std::string_view key, Engine::Node* window);
  // Whether the cache never destroys the window of this key. That holds for the chat.
  static bool IsWhiteListWindow(std::string_view key);
  // Destroys a hidden window; a shown one goes back into the cache.
  static void WindowRemove(std::string_view key, Engine::Node* window);

  // Whether the touches belong to the UI: from one that began there until all have ended, and in the frame of a tap.
  // Ask in every frame before you move a scene by drags.
  static bool IsOverUI();
  // Where the first touch is, in pixels from the lower left corner; without a touch what the last call gave.
  static Engine::Vector2 GetTouchScreenPos();
  // What each finger points at, by its id.
  static Engine::Dictionary<int32_t, std::shared_ptr<Engine::PointerEvent>>& PointerData();
  // The camera of pictures and texts that lie on the map, or nil without one.
  static Engine::Camera* MapUGUICamera();

  void OnStart() override { Init(); }
  void OnFrame() override;
  void OnLateFrame() override { hasEventCurFrame = false; }
  void OnQuitting() override;

  static void Describe(Engine::TypeInfo<MVUIManager>& type);

 private:
  static void CreateRoot();
  static Engine::Node* CopyBaseTemplate(const Engine::ClassInfo& kind, Engine::Node* parent);
  // Null when the layer's node is gone.
  static Engine::Node* LayerNode(int32_t layer);
  void CreateBaseTemplates();
  void MeasureScreen();

  Engine::Dictionary<const Engine::ClassInfo*, Engine::Ref<Engine::Node>> m_baseComponents;
  bool m_inited = false, m_initing = false;
  Engine::IntVector2 m_screenSize;
  Engine::Listeners<> m_onInitCompleted;
  Engine::Ref<Engine::Camera> m_uiCamera;
  Engine::Ref<Engine::Font> m_defaultFont;
  Engine::Ref<Engine::Sprite> m_noneSprite;
  Engine::Ref<Engine::Component> m_lifeLast;
};
