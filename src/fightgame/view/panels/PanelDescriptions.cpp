/*
 * Describes the panel classes to the registry, so that scripts can reach their fields and methods
 * by name. Each Describe lists members by pointer, and lambdas add what has no fitting member in
 * C++, such as a lookup by class name. Being members themselves, the Describe methods of the
 * classes can also name private fields and handlers. DescribeFightPanels at the end registers them
 * all, and is called from DescribeFightView.
 */
#include "engine/render/Camera.h"
#include "engine/text/Text.h"
#include "fightgame/view/panels/DescribeModule.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "framework/runtime/resources/Resource.h"

namespace MavoGame {
namespace {

// Serves scripts, which give a class by its name where C++ gives a template argument. An unknown
// name throws, while a panel with no module, or with one of another class, gives null.
std::shared_ptr<Widget> GetModuleOfClass(LayoutMgr& layout, LogicModuleIndex index, std::string_view className) {
  const Engine::ClassInfo* wanted = Engine::ClassRegistry::Instance().Find(className);
  if (!wanted) throw Engine::ArgumentError("there is no class " + std::string(className));
  const std::shared_ptr<Widget> module = layout.GetLogicModule(index);
  // The module is tested first, so no record is looked up for null. Its class comes from its
  // registry record, since a name known only at run time allows no dynamic cast.
  return module && Engine::RecordOf(module).type->Is(*wanted) ? module : nullptr;
}

}  // namespace

void Describe(Engine::EnumDescription<LogicModuleIndex>& type) {
  // Only eLM_Max, whose value 250 lies far above the other panels, is given its name by hand here.
  type.Name(eLM_Max, "eLM_Max");
}

void UIBase::Describe(Engine::TypeInfo<UIBase>& type) {
  using T = UIBase;
  DescribeState<&T::m_root, &T::m_panel, &T::isShow, &T::InitDynamicTextFinish>(type);
  DescribeMembers<&T::Init, &T::InitDynamicText, &T::ShowPanel, &T::IsShow, &T::InitData, &T::UnInitData, &T::OnReload>(
      type);
}

void Widget::Describe(Engine::TypeInfo<Widget>& type) {
  using T = Widget;
  DescribeState<&T::m_uiObj, &T::m_bLoaded, &T::m_bLoading, &T::m_OnOpenCallBack, &T::m_ViewShowStatus, &T::m_View>(
      type);
  // Scripts may read this field and the next two but not set them, unlike the fields of the call
  // above.
  DescribeState<&T::m_uiIndex>(type).ReadOnly();
  DescribeState<&T::curStatus>(type).ReadOnly();
  DescribeState<&T::m_curUpdateTime>(type).ReadOnly();
  // Of the additions at the end, GetUI takes a class name, m_rect gives the same node as m_uiObj,
  // and ui_resource is null as long as the module has no m_load.
  DescribeMembers<&T::m_maxUpdateTime, &T::SetVisible, &T::IsShow, &T::GetRoot, &T::Init, &T::InitData, &T::UnInit,
                  &T::UpdateUI, &T::UpdateUIBySecond, &T::GetMouduleIdx, &T::LoadPrefab, &T::OnReload,
                  &T::UpdatePanelPos, &T::SetEffect, &T::DestoryEffect, &T::ReplaceWithLocalShader>(type)
      .Extension<[](T& module, std::string_view className) { return module.GetUI(className); }>("GetUI")
      .ExtensionProperty<[](T& module) { return module.m_uiObj.Get(); }>("m_rect")
      .ExtensionProperty<[](T& module) { return module.m_load ? module.m_load->ui_resource : nullptr; }>("ui_resource");
}

void GUIMgr::Describe(Engine::TypeInfo<GUIMgr>& type) {
  using T = GUIMgr;
  // The default belongs to CreateInstance, so scripts may call it without an argument and then
  // pass false. Under the name curTimer scripts get the id of the pending timer, not the
  // FrameTimer itself.
  DescribeManager<&T::ms_UIRoot, &T::m_PanelRoot, &T::m_TimelineRoot, &T::GlobalEventListener, &T::m_screenWidth,
                  &T::m_screenHeight, &T::m_screenHalf, &T::m_uiWidthScale, &T::m_uiHeightScale, &T::m_uiScreenScale,
                  &T::m_UISize, &T::InitParam, &T::GetWidthScale, &T::GetHeightScale, &T::GetScale,
                  &T::GetUIPosByWorldPos, &T::ShowCaption, &T::HideCaption>(type)
      .Method<&T::CreateInstance>("CreateInstance")
      .Defaults(false)
      .State<&T::CaptionText>("CaptionText")
      .ExtensionProperty<[](T& manager) { return manager.curTimer.PendingId(); }>("curTimer");
}

void LayoutMgr::Describe(Engine::TypeInfo<LayoutMgr>& type) {
  using T = LayoutMgr;
  // The lambda for m_dicGameAllPanel returns a copy, so a script that changes it does not change
  // the manager; modules must come in through Register. GetLogicModule is entered twice, once with
  // the index alone and once with a class name added.
  DescribeManager<&T::isWinGame, &T::OnReload, &T::Register, &T::OpenPanel, &T::ClosePanel, &T::CloseAllWidget,
                  &T::OnLoadFristUI, &T::OnStartGame, &T::EnterFightGame, &T::OnGameFinish, &T::OnFightGameEnd,
                  &T::OnMap5FightOver, &T::OnMap5GetHero, &T::OnMap6FightOver, &T::OnMap3FightOver,
                  &T::PlayGameEndTimeline, &T::PlayTimeline1, &T::ReplaceFont, &T::ReplaceFontByLocal,
                  &T::OpenMainUIBgm, &T::OnGameOverEvent, &T::OnCommonEvent>(type)
      .ExtensionProperty<[](T& layout) { return layout.m_dicGameAllPanel; }>("m_dicGameAllPanel")
      .Method<&T::GetLogicModule<Widget>>("GetLogicModule")
      .Extension<&GetModuleOfClass>("GetLogicModule");
}

void DescribeFightPanels(Engine::ClassRegistry& registry) {
  // A further class of this folder needs its own Describe and a place in this list. Widget is the
  // base that DescribeModule names for the modules it describes.
  RegisterAll<LogicModuleIndex, UIBase, Widget, GUIMgr, LayoutMgr>(registry);
}

}  // namespace MavoGame
