/*
 * Takes one bundle from its URL through loading to release. The URL is fixed at construction, a
 * direct request or DPResMgr supplies the bundle, and the asset getters prefer that bundle to an
 * object set in its place. Whether the bundle was opened here from bytes decides if the release
 * unloads it or returns it to DPResMgr. The state must be loaded or no file before OnLoadedEvent
 * tells those who wait.
 */
#include "framework/runtime/resources/Resource.h"

#include <filesystem>

#include "assets/bundles/DPResMgr.h"
#include "base/runtime/GlobleConfig.h"
#include "engine/content/BasicAssets.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/device/Files.h"
#include "engine/device/Guarded.h"
#include "engine/device/WebRequest.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Text.h"
#include "framework/runtime/TimeStep.h"
#include "framework/runtime/resources/DPResourceMgr.h"

namespace MavoGame {
namespace {

std::string FullUrlOf(const std::string& url) {
  switch (GlobleConfig::m_downLoadType) {
    case eDownLoadType::None:
      return DeviceUrlOf(url);
    case eDownLoadType::WWW:
      return GlobleConfig::GetFileServerPath() + url;
    case eDownLoadType::StreamingAssetsPath:
      return GlobleConfig::GetStreamingPath() + url;
    case eDownLoadType::PersistentDataPath:
      return GlobleConfig::GetPersistentPath() + url;
  }
  return "";
}

}  // namespace

std::string DeviceUrlOf(const std::string& name) {
  // The check uses the _File path and the result the other one, so both must mean the same folder.
  const bool isStored = Engine::Files::Exists(GlobleConfig::GetPersistentPath_File() + name);
  return (isStored ? GlobleConfig::GetPersistentPath() : GlobleConfig::GetStreamingPath()) + name;
}

// m_resInfo must stay declared before m_fullUrl, whose initializer reads it. It must not be null.
Resource::Resource(std::shared_ptr<ResInfo> resInfo)
    : m_resInfo(std::move(resInfo)), m_fullUrl(FullUrlOf(m_resInfo->strUrl)) {}

bool Resource::SetResource(const Engine::WebRequest* handler) {
  if (!handler) return false;
  if (GlobleConfig::m_gameState == eGameState::Game) {
    OpenOwnBundle(*handler);
  } else {
    m_wwwByte = handler->Data();
  }
  return true;
}

void Resource::OpenOwnBundle(const Engine::WebRequest& handler) {
  // This may throw, so ownership is claimed only afterwards.
  m_assertBundle = Engine::Bundle::FromBytes(handler.Data());
  m_ownsBundle = true;
}

Engine::Object* Resource::GetAsset(const Engine::ClassInfo& wanted) const {
  // A damaged asset is logged and counts as missing, so that those who wait for it go on.
  if (m_assertBundle)
    return Engine::Guarded<Engine::Asset*>(nullptr, [&] { return m_assertBundle->Load(m_resInfo->strName, wanted); });
  // The template version of GetAsset casts without a check of its own and relies on this one.
  if (_obj && !_obj->Class().Is(wanted)) {
    throw Engine::InvalidCast("the resource " + m_resInfo->strName + " is no " + std::string(wanted.Name()));
  }
  return _obj;
}

void Resource::TakeMainBytes() {
  const Engine::TextAsset* text = GetAsset<Engine::TextAsset>();
  // Keeps a missing asset (no value) apart from an empty one (zero bytes).
  m_byte = text ? std::optional(text->Bytes()) : std::nullopt;
}

Engine::Node* Resource::InstantiateGameObject(Engine::Node* parent) {
  if (!HasAssets()) return nullptr;
  // An object set in place of a bundle may be a template or a node, hence the two casts.
  Engine::Object* original = m_assertBundle ? GetAsset<Engine::Template>() : _obj.Get();
  if (auto* content = dynamic_cast<Engine::Template*>(original)) return Engine::Instantiate(*content, parent);
  if (auto* node = dynamic_cast<Engine::Node*>(original)) return Engine::Instantiate(*node, parent);
  Engine::Log::Warning("实例化失败：" + m_resInfo->strName);
  return nullptr;
}

void Resource::Destroy() {
  m_state = eResourceState::eRS_Destroy;
  m_loadedEvent.Clear();
  ReleaseBundle();
  m_byte.reset();
  m_wwwByte = Engine::Bytes();
  // The list is emptied first, so a second Destroy removes no name twice.
  for (const std::string& name : std::exchange(m_dpResource, {})) DPResourceMgr::Required().Remove(name);
}

void Resource::ReleaseBundle() {
  // Both fields are reset before the release, so a repeated call gives nothing back again.
  const Engine::Ref<Engine::Bundle> bundle = std::exchange(m_assertBundle, {});
  if (std::exchange(m_ownsBundle, false)) {
    if (bundle) bundle->Unload(true);
  } else if (bundle.WasSet()) {
    DPResMgr::GetInstance()->UnLoadInFightGame(m_resInfo->GetAssetPath(), m_resInfo->GetAssetBundlePath());
  }
}

bool Resource::SaveToDisk() const {
  if (m_wwwByte.empty()) {
    Engine::Log::Error("The resource \"" + m_resInfo->strName + "\" has no bytes to save.");
    return false;
  }
  try {
    // The URL comes from a downloaded list.
    const std::string path = Engine::Files::PathInside(GlobleConfig::GetPersistentPath_File(),
                                                       Engine::Replace(m_resInfo->strUrl, "\\", "/"));
    Engine::Files::CreateFolder(std::filesystem::path(path).parent_path());
    Engine::Files::WriteSafely(path, m_wwwByte);
    return true;
  } catch (const Engine::Error& error) {
    Engine::Log::Error("磁盘空间不足或文件异常，请清理空间后重启游戏:" + error.Message());
    return false;
  }
}

void Resource::OnLoadedEvent() {
  if (m_state != eResourceState::eRS_Loaded && m_state != eResourceState::eRS_NoFile) return;
  m_isNotified = true;
  // Takes the listeners out before calling them, so one added by a callback isn't lost or called
  // in this round.
  Engine::TellAll(std::exchange(m_loadedEvent, {}), shared_from_this());
}

bool Resource::UpdatingCacheTime(float seconds) {
  if (!IsLoaded()) return false;
  m_fCache -= UsableStep(seconds);
  // Exactly 0 is still in time: with 1 second left and usable steps of 0.5, the third call is the
  // first to return true. A NaN also ends the wait.
  return !(m_fCache >= 0);
}

}  // namespace MavoGame
