/*
 * Tells the engine's type registry which members of the older kit's classes scripts can reach, and
 * under which names. The Describe functions chain calls on a TypeInfo, where Defaults and Hidden
 * belong to the method or field named just before them. DescribeOlderWindows then adds the types
 * to the registry. The quoted texts are the names that scripts use, so a member renamed in C++ has
 * to keep its text here.
 */
#include "ui/widgets/module.h"

#include "engine/controls/InputField.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/root/windows/WindowCache.h"
#include "ui/widgets/older/MVItemPool.h"
#include "ui/widgets/older/MVUIStylePool.h"
#include "ui/widgets/older/RenderContainer.h"
#include "ui/widgets/older/TransContainer.h"
#include "ui/widgets/older/UICameraManeger.h"
#include "ui/widgets/older/UiUtil.h"
#include "ui/widgets/older/WindowManager.h"

using Engine::DescribeFields;
using Engine::Node;
using Engine::Pick;
using Engine::TypeInfo;

void MVItemPool::Describe(TypeInfo<MVItemPool>& type) {
  // Defaults fills the last parameters of the method before it, so a script may leave out the last
  // two arguments of AddItem and of GetItem.
  type.Constructor<>()
      .Method<&MVItemPool::Init>("Init")
      .Method<&MVItemPool::AddItem>("AddItem")
      .Defaults(false, kNoIndex)
      .Method<&MVItemPool::GetItem>("GetItem")
      .Defaults(kNoIndex, true)
      .Method<&MVItemPool::HasItem>("HasItem")
      .Method<&MVItemPool::JudgeItemNeedForceDrawCall>("JudgeItemNeedForceDrawCall")
      .Method<&MVItemPool::SetOtherDeactive>("SetOtherDeactive")
      .Method<&MVItemPool::SetOtherPosition>("SetOtherPosition")
      .Method<&MVItemPool::ClearAllItem>("ClearAllItem")
      .Method<&MVItemPool::GetParent>("GetParent");
}

void RenderContainer::Describe(TypeInfo<RenderContainer>& type) {
  using T = RenderContainer;
  DescribeFields<&T::m_name, &T::m_id, &T::m_margin, &T::m_size, &T::m_auto_width, &T::m_auto_height, &T::m_is_dirty,
                 &T::m_layout_type, &T::m_border, &T::m_align, &T::m_pivot, &T::m_is_size_ingore_margin,
                 &T::m_is_child_ignore, &T::m_padding>(type);
  // A stored shift tells how far the node has already been moved, and SetShift applies only the
  // difference from it. Changing one without moving the node would put the next layout off by that
  // amount.
  type.Field<&T::m_border_shift>("m_border_shift")
      .Hidden()
      .Field<&T::m_pivot_shift>("m_pivot_shift")
      .Hidden()
      .Method<&T::ForceRefresh>("ForceRefresh");
}

void MVUIStylePool::Describe(TypeInfo<MVUIStylePool>& type) {
  DescribeFields<&MVUIStylePool::cacheNewLoadItem>(type);
}

void UITransform::Describe(TypeInfo<UITransform>& type) {
  using T = UITransform;
  // The spaced angle brackets around operator[] enclose a template argument and are no
  // comparisons. Lua uses "__index" for a key that an object lacks, so such a lookup ends in
  // operator[]. A property with a single function can be read but not set, and transform and
  // gameObject are two names for one value.
  type.Method<&T::IsNULL>("IsNULL").Method < &T::operator[]>("__index")
                                                  .Property<&T::text, &T::SetText>("text")
                                                  .Property<&T::active, &T::SetActive>("active")
                                                  .Property<&T::sliderValue, &T::SetSliderValue>("sliderValue")
                                                  // A function for each change of the first input field of the older
                                                  // kit at or below the node. It can't be read.
                                                  .ExtensionProperty<[](T&) { return Engine::Value(); },
                                                                     [](T& self, Engine::Callback<void()> callback) {
                                                                       self.AddInputChange(std::move(callback));
                                                                     }>("inputChange")
                                                  .Property<&T::parent, &T::SetParent>("parent")
                                                  .Property<&T::transform>("transform")
                                                  .Property<&T::rectTransform>("rectTransform")
                                                  .Property<&T::transform>("gameObject");
  // The null at the end of this chain stands in for the last argument of PlayTween when a script
  // leaves it out.
  type.Property<&T::depth, &T::SetDepth>("depth")
      .Property<&T::sortingOrder, &T::SetSortingOrder>("sortingOrder")
      .Property<&T::layer, &T::SetLayer>("layer")
      .Property<&T::input>("input")
      .Property<&T::PanelSortingLayerID, &T::SetPanelSortingLayerID>("PanelSortingLayerID")
      .Property<&T::sortingLayerID, &T::SetSortingLayerID>("sortingLayerID")
      .Method<&T::PlayTween>("PlayTween")
      .Defaults(nullptr);
}

void TransContainer::Describe(TypeInfo<TransContainer>& type) {
  // GetTrans and Wrap are both registered as "__index", so an index on a container has two
  // candidates.
  type.Constructor<Node*>()
      .Method<&TransContainer::Prepare>("Prepare")
      .Method<&TransContainer::GetTrans>("__index")
      .Method<&TransContainer::Wrap>("__index");
}

void UiUtil::Describe(TypeInfo<UiUtil>& type) {
  // These functions are static and need no object, so no constructor is described.
  type.Method<&UiUtil::IntToColor>("IntToColor")
      .Method<&UiUtil::ColorToString>("ColorToString")
      .Method<&UiUtil::SetLabel>("SetLabel")
      .Method<&UiUtil::GetLabel>("GetLabel")
      .Method<&UiUtil::SetSlider>("SetSlider")
      .Method<&UiUtil::GetSlider>("GetSlider")
      .Method<&UiUtil::AdjustToMaxSize>("AdjustToMaxSize")
      .Method<&UiUtil::MakePixelPerfect>("MakePixelPerfect")
      .Method<&UiUtil::SetObjAdaptTexture>("SetObjAdaptTexture")
      .Method<&UiUtil::SetUICameraLayer>("SetUICameraLayer")
      .Method<&UiUtil::SetParent>("SetParent");
}

void ScrollInfo::Describe(TypeInfo<ScrollInfo>& type) {
  // A script makes an empty ScrollInfo, with depth, layer and offset 0, and fills in the fields
  // afterwards.
  type.Constructor<>();
  DescribeFields<&ScrollInfo::m_trans, &ScrollInfo::m_depth, &ScrollInfo::m_layer, &ScrollInfo::m_parent_x_offset>(
      type);
}

void WindowManager::Describe(TypeInfo<WindowManager>& type) {
  using T = WindowManager;
  // Default arguments are not part of a C++ function pointer, so those of GetPluginTrans are
  // repeated here and must change along with the header. A script that passes only "shop" looks
  // for "shop_uiwindow" and loads nothing.
  type.Base<Manager>()
      .Method<&T::Init>("Init")
      .Method<&T::UnInit>("UnInit")
      .Method<&T::GetPluginTrans>("GetPluginTrans")
      .Defaults(false, "")
      .Method<&T::RemoveWindow>("RemoveWindow")
      .Method<&T::GetWindowName>("GetWindowName");
  // These fields are static. MAX_WINDOW_NUM and s_root_name have to be set before Init, which is
  // where they are read, while the three paths are read at each load and can change later.
  DescribeFields<&T::s_window_pool, &T::MAX_WINDOW_NUM, &T::s_root_name, &T::s_window_path, &T::s_window_ipad_path,
                 &T::s_window_other_path, &T::s_root>(type);
}

// A new class of the older kit needs a line here as well as its Describe.
void DescribeOlderWindows(Engine::ClassRegistry& registry) {
  registry.Add<MVItemPool>();
  registry.Add<RenderContainer::LayoutType>();
  registry.Add<RenderContainer::Anchor>();
  registry.Add<RenderContainer>();
  registry.Add<MVUIStylePool>();
  registry.Add<UITransform>();
  registry.Add<TransContainer>();
  registry.Add<UiUtil>();
  registry.Add<ScrollInfo>();
  registry.Add<WindowManager>();
}
