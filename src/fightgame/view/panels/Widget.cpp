/*
 * Loads a panel's template on demand and drives the screen on its instance through show, hide,
 * update and unload. SetVisible records the wish, then starts a load or shows at once; OnLoaded
 * builds the instance, runs Init and calls SetVisible again with the latest wish. Callbacks on
 * this path may drop or reload the module, so the steps hold a shared_ptr to it and look at the
 * state again afterwards.
 */
#include "fightgame/view/panels/Widget.h"

#include <utility>

#include "engine/device/ContentMistakes.h"
#include "engine/device/Guarded.h"
#include "engine/scene/Scene.h"
#include "engine/values/ClassInfo.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/story/LocalShaders.h"
#include "fightgame/view/panels/GUIMgr.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/resources/NewResourceMgr.h"
#include "framework/runtime/resources/ResourceFactory.h"

namespace MavoGame {
namespace {

constexpr int32_t kFirstPanelResource = 100;

}  // namespace

// The scripts' collector may run this at any time, so nothing ends at once.
Widget::~Widget() {
  Engine::Destroy(m_uiObj);
  if (m_load && m_load->ui_resource && NewResourceMgr::Instance()) {
    NewResourceMgr::Instance()->UnLoadResource(m_load->ui_resource, false);
  }
}

void Widget::SetVisible(bool toShow) {
  const std::shared_ptr<Widget> keep = weak_from_this().lock();  // a callback may replace this module
  m_ViewShowStatus = toShow;
  if (!toShow) return UnInit();
  if (curStatus == NotLoaded) return LoadPrefab();
  if (curStatus == Loaded) Show();
}

void Widget::Show() {
  if (m_View) {
    // UIBase::ShowPanel ignores a repeated show, but the module's InitData and the open callback
    // below still run at each call.
    m_View->ShowPanel(true);
    if (!ClientInit::isFirstLoading) InitData();
  } else {
    Engine::Log::Error("View" + PanelName() + " SetVisible失败,UI不存在");
  }
  // The callback is taken out of the member before it runs, so it runs once, and it may set a new
  // one for the next show.
  std::exchange(m_OnOpenCallBack, nullptr)();
}

Engine::Node* Widget::GetRoot() {
  GUIMgr::Prepare();
  return GUIMgr::m_PanelRoot;
}

void Widget::UnInit() {
  if (m_View) m_View->ShowPanel(false);
}

void Widget::UpdateUI(float fTime, float fDTime) {
  if (!IsShow()) return;
  m_curUpdateTime += fDTime;
  // The excess is not carried over: with steps of 0.4 the sum reaches 1.2 at the third frame, 1.2
  // is passed on as the elapsed time, and counting starts again at 0.
  if (m_curUpdateTime >= m_maxUpdateTime) UpdateUIBySecond(fTime, std::exchange(m_curUpdateTime, 0));
}

void Widget::LoadPrefab() {
  const std::shared_ptr<Widget> keep = weak_from_this().lock();
  ResourceFactory& factory = ResourceFactory::Required();
  Unload();
  curStatus = Loading;
  m_load = std::make_shared<Load>();
  // Each load has its own object as a token. Unload drops it and it ends with the module, so a
  // late answer finds it expired and does not touch `this`.
  const std::weak_ptr<Load> load = m_load;
  const auto onLoaded = [this, load](const std::shared_ptr<Resource>& resource) {
    if (!load.expired()) OnLoaded(resource);
  };
  const std::shared_ptr<Resource> resource = factory.LoadResource(m_uiIndex + kFirstPanelResource, onLoaded);
  // The answer can come before LoadResource returns, and its callbacks can end this load. The
  // resource then has no holder here and is given back at once.
  if (load.expired()) return factory.UnLoadResource(resource, true);
  m_load->ui_resource = resource;
  // The factory never answers some of the loads that it refuses.
  if (!resource && curStatus == Loading) OnLoaded(nullptr);
}

void Widget::Preload(Engine::Callback<void()> done) {
  m_OnOpenCallBack = [this, done] {
    SetVisible(false);
    done();
  };
  // Only a load that has yet to finish needs the mark. With it OnLoaded forces one show even after
  // a hide, because the callback set above runs from Show.
  m_isPreloading = curStatus != Loaded;
  SetVisible(true);
}

void Widget::OnLoaded(const std::shared_ptr<Resource>& resource) {
  const std::shared_ptr<Widget> keep = weak_from_this().lock();
  curStatus = Loaded;
  if (std::exchange(m_isPreloading, false)) m_ViewShowStatus = true;
  m_uiObj = resource ? resource->InstantiateGameObject(GetRoot()) : nullptr;
  if (!m_uiObj) {
    Engine::ReportMistake("UI资源加载失败:" + PanelName());
    return std::exchange(m_OnOpenCallBack, nullptr)();
  }
  m_uiObj->SetName(resource->GetResInfo()->strName);
  m_bLoaded = true;
  Engine::Guarded([this] { Init(); });
  // A new screen counts as hidden, so ShowPanel(false) would leave an active template on view.
  if (m_uiObj && !m_ViewShowStatus) m_uiObj->SetActive(false);
  // If Init has unloaded the panel, the status is no longer Loaded, and the wish waits for the
  // next load.
  if (curStatus == Loaded) SetVisible(m_ViewShowStatus);
}

void Widget::OnReload() {
  if (m_View) m_View->OnReload();
  m_isPreloading = false;
  Unload();
}

void Widget::Unload() {
  // The state is cleared before the instance is destroyed, so code run by the destruction finds
  // the module unloaded. The resource goes back last, after the instance made from it.
  curStatus = NotLoaded;
  m_bLoaded = false;
  m_View = nullptr;
  const std::shared_ptr<Load> load = std::exchange(m_load, nullptr);
  Engine::DestroyNow(std::exchange(m_uiObj, nullptr));
  if (load) ResourceFactory::Required().UnLoadResource(load->ui_resource, true);
}

UIBase* Widget::GetUI(std::string_view className) {
  const Engine::ClassInfo* screenClass = Engine::ClassRegistry::Instance().Find(className);
  if (!screenClass || !screenClass->Is(Engine::ClassOf<UIBase>())) {
    throw Engine::ArgumentError(std::string(className) + " is not the name of a screen class");
  }
  Engine::Component* screen = m_uiObj->Get(className);
  return TakeScreen(static_cast<UIBase*>(screen ? screen : m_uiObj->Add(*screenClass)));
}

UIBase* Widget::TakeScreen(UIBase* screen) {
  m_View = screen;
  m_View->Init();
  return screen;
}

void Widget::DestoryEffect(int32_t hid) {
  if (CEffectMgr* effects = CEffectMgr::Instance()) effects->Destroy(hid);
}

void Widget::ReplaceWithLocalShader(Engine::Node& node) {
  RebindRendererShaders(node);
  RebindGraphicShaders(node);
}

std::string Widget::PanelName() const {
  return Engine::NameOf(m_uiIndex);
}

}  // namespace MavoGame
