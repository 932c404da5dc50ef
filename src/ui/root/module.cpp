/*
 * Describes the UI root's classes to the engine's type registry, under the names by which scripts
 * reach them. DescribeUiRoot adds the types, and each Describe lists the base, the data and the
 * methods of one class. The strings are the outward names and don't have to match the members, so
 * a member can be renamed here without touching a script, but a string can't.
 */
#include "ui/root/module.h"

#include "engine/pointer/PointerEvent.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/text/Font.h"
#include "engine/values/Fields.h"
#include "ui/root/TouchCamera.h"
#include "ui/root/events/Form.h"
#include "ui/root/events/UIMsgPlugin.h"
#include "ui/root/paths/Rows.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/root/windows/WindowCache.h"

using Engine::Component;
using Engine::Node;
using Engine::TypeInfo;

// Form has no members of its own, so its base is all there is to state.
void Form::Describe(TypeInfo<Form>& type) {
  type.Base<Component>();
}

// Key and value are methods because they are worked out at each call, from the node's name and
// text at that moment.
void FormParam::Describe(TypeInfo<FormParam>& type) {
  type.Base<Component>().Method<&FormParam::ParamKey>("ParamKey").Method<&FormParam::ParamValue>("ParamValue");
}

void UIMsgPlugin::Describe(TypeInfo<UIMsgPlugin>& type) {
  // One member under two names, as a field and as a state; both lead to the same string.
  type.Base<Component>().Field<&UIMsgPlugin::mPluginName>("mPluginName").State<&UIMsgPlugin::mPluginName>("PluginName");
}

void TouchCamera::Describe(TypeInfo<TouchCamera>& type) {
  type.Base<Component>()
      .State<&TouchCamera::onClick>("onClick")
      .State<&TouchCamera::onPress>("onPress")
      .State<&TouchCamera::lastTouchPosition>("lastTouchPosition")
      .State<&TouchCamera::curTouchPosition>("curTouchPosition");
}

void WindowCache::Describe(TypeInfo<WindowCache>& type) {
  // Find goes out as GetObject. The two lambdas take the key as a string of their own, and return
  // nothing, whatever the members behind them return.
  type.Method<&WindowCache::Find>("GetObject")
      .Extension<[](WindowCache& cache, std::string key, Node* window) { cache.AddObject(key, window); }>("AddObject")
      .Extension<[](WindowCache& cache, std::string key) { cache.DeleteObject(key); }>("DeleteObject")
      .Method<&WindowCache::ContainsKey>("ContainsKey")
      .Method<&WindowCache::GetUsedSize>("GetUsedSize")
      .Method<&WindowCache::SetMaxPoolSize>("SetMaxPoolSize")
      .Method<&WindowCache::ClearObjList>("ClearObjList")
      .Method<&WindowCache::Clear>("Clear");
}

void MVUIManager::Describe(TypeInfo<MVUIManager>& type) {
  using M = MVUIManager;
  type.Base<Component>();
  Engine::DescribeFields<&M::width, &M::height, &M::hasEventCurFrame>(type);
  // Defaults belongs to the method right before it, here Init, LoadFont, AddChild and DestroyAll.
  // A new entry must not come between such a pair, or the default moves to another method.
  type.Property<&M::Instance>("Instance")
      .Property<&M::Name>("Name")
      .Property<&M::root>("root")
      .Property<&M::uiCamera>("uiCamera")
      .Property<&M::noneSprite>("noneSprite")
      .Property<&M::defaultFont>("defaultFont")
      .Property<&M::UIScale>("UIScale")
      .Method<&M::Init>("Init")
      .Defaults(nullptr)
      .Method<&M::UnInit>("UnInit")
      .Method<&M::LoadFont>("LoadFont")
      .Defaults("")
      .Method<&M::GetSafeScreenSize>("GetSafeScreenSize")
      .Method<&M::AddChild>("AddChild")
      .Defaults(nullptr)
      .Method<&M::IsUISysObject>("IsUISysObject")
      .Method<&M::DestroyAll>("DestroyAll")
      .Defaults(false)
      .Method<&M::AddLastLateUpdate>("AddLastLateUpdate")
      .Method<&M::RemoveLastLateUpdate>("RemoveLastLateUpdate");

  // These entries have no Defaults, so scripts pass all arguments. The lambda at the end turns the
  // list of layers into an Engine::Array of nodes.
  type.Method<&M::InitViewLayer>("InitViewLayer")
      .Method<&M::CreateViewLayer>("CreateViewLayer")
      .Method<&M::SetViewLayer>("SetViewLayer")
      .Method<&M::GetViewLayerByName>("GetViewLayerByName")
      .Method<&M::GetViewLayer>("GetViewLayer")
      .Method<&M::GetViewTrans>("GetViewTrans")
      // The nodes of the view layers, the hindmost one first.
      .Method<[] { return Engine::Array<Node*>(GetAllLayerTrans()); }>("GetAllLayerTrans");

  // s_window_pool can be replaced as well as read. The setter swaps only the shared pointer: the
  // windows of the old cache aren't carried over to the new one, and the old cache lives on for as
  // long as someone else holds it.
  type.Method<&M::CreateWindow>("CreateWindow")
      .Method<&M::GetWindow>("GetWindow")
      .Method<&M::RemoveWindow>("RemoveWindow")
      // The loaded windows by their keys; nil before Init.
      .Property<[] { return s_window_pool(); },
                [](std::shared_ptr<WindowCache> cache) { s_window_pool() = std::move(cache); }>("s_window_pool")
      .Method<&M::WindowPoolInit>("WindowPoolInit")
      .Method<&M::WindowPreAddCallback>("WindowPreAddCallback")
      .Method<&M::WindowCanRemove>("WindowCanRemove")
      .Method<&M::IsWhiteListWindow>("IsWhiteListWindow")
      .Method<&M::WindowRemove>("WindowRemove");

  // PointerData has a getter and no setter, unlike s_window_pool above, so a script can't put
  // another table in its place.
  type.Method<&M::IsOverUI>("IsOverUI")
      .Method<&M::GetTouchScreenPos>("GetTouchScreenPos")
      // The pointers by their ids: fingers that are down, and the mouse, also while it hovers.
      .Property<[] { return PointerData(); }>("PointerData")
      .Property<&M::MapUGUICamera>("MapUGUICamera");
}

// A Describe alone registers nothing: a new type needs its line here too. The last two types are
// registered from MVUI.
void DescribeUiRoot(Engine::ClassRegistry& registry) {
  registry.Add<MVUIManager>();
  registry.Add<WindowCache>();
  registry.Add<Form>();
  registry.Add<FormParam>();
  registry.Add<UIMsgPlugin>();
  registry.Add<TouchCamera>();
  registry.Add<MVUI::MVUIErrorLevel>();
  registry.Add<MVUI::DungeonSelectStatus>();
}
