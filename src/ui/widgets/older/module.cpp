#include "ui/widgets/module.h"

#include "engine/controls/InputField.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/root/windows/WindowCache.h"
#include "ui/widgets/older/MVItemPool.h"
#include "ui/widgets/older/MVUIStylePool.h"
#include "ui/widgets/older/RenderContainer.h"
#include "ui/widgets/older/UiUtil.h"

using Engine::DescribeFields;
using Engine::Node;
using Engine::Pick;
using Engine::TypeInfo;

void MVItemPool::Describe(TypeInfo<MVItemPool>& type) {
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
  type.Method<&T::ForceRefresh>("ForceRefresh");
}

void MVUIStylePool::Describe(TypeInfo<MVUIStylePool>& type) {
  DescribeFields<&MVUIStylePool::cacheNewLoadItem>(type);
}

void UiUtil::Describe(TypeInfo<UiUtil>& type) {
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

void DescribeOlderWindows(Engine::ClassRegistry& registry) {
  registry.Add<MVItemPool>();
  registry.Add<RenderContainer::LayoutType>();
  registry.Add<RenderContainer::Anchor>();
  registry.Add<RenderContainer>();
  registry.Add<MVUIStylePool>();
  registry.Add<UiUtil>();
}
