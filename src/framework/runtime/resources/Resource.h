#pragma once

#include <memory>

#include "engine/content/Bundle.h"
#include "engine/values/Listeners.h"
#include "framework/config/csv/ResInfo.h"

namespace Engine {
class Node;
class WebRequest;
}  // namespace Engine

namespace MavoGame {

class Resource;
using ResourceCallback = Engine::Callback<void(std::shared_ptr<Resource>)>;

// How far a resource is.
enum class eResourceState { eRS_None, eRS_Loading, eRS_Loaded, eRS_NoFile, eRS_Destroy };

// The URL of a bundle on the device: in the persistent folder when it is there, else among the shipped files.
std::string DeviceUrlOf(const std::string& name);

// One bundle of the fight game with its state, its count of users and those who wait for it. NewResourceMgr owns it;
// load and release through ResourceFactory. Its kinds add what their asset needs (ResourceKinds.h).
//
// It goes from queued (eRS_None) over loading to loaded or failed, and is then notified: its loaded logic runs and the
// waiting callbacks are called. Who keeps the pointer beyond his release may find it destroyed and empty.
class Resource : public std::enable_shared_from_this<Resource> {
 public:
  explicit Resource(std::shared_ptr<ResInfo> resInfo);
  virtual ~Resource() = default;

  // Takes the answer of a direct request: as a bundle in the game, as raw bytes before. Throws FormatError for a
  // damaged bundle.
  virtual bool SetResource(const Engine::WebRequest* handler);
  // Prepares what has been loaded. The program calls it.
  virtual bool OnLoadedLogic() { return true; }
  // A copy of its template below the parent; nil when it has none.
  virtual Engine::Node* InstantiateGameObject(Engine::Node* parent);
  // Ends it, whoever uses it. ResourceFactory releases one.
  virtual void Destroy();

  // The main asset, or null. An object of another class, given in place of a bundle, throws InvalidCast.
  template <class T>
  T* GetAsset() const {
    return static_cast<T*>(GetAsset(Engine::ClassOf<T>()));
  }
  Engine::Object* GetAsset(const Engine::ClassInfo& wanted) const;
  Engine::Bundle* GetAssetBundle() const { return m_assertBundle; }
  bool HasAssets() const { return m_assertBundle || _obj; }
  // A bundle of DPResMgr: the resource takes over one use of it.
  void SetResourceWithAssetBundle(Engine::Bundle* bundle) { m_assertBundle = bundle; }
  // Takes an object that is there already in place of a bundle.
  void SetResourceWithObject(Engine::Object* object) { _obj = object; }
  // Names the bundles that this one needs. They are released with it.
  void SetDPResource(std::vector<std::string> names) { m_dpResource = std::move(names); }
  // Writes what was downloaded to the persistent folder. False, with an error in the log, when that fails, and once the
  // game runs: downloads are then opened as bundles, and their bytes aren't kept.
  bool SaveToDisk() const;

  // Calls those who wait, once the load has ended.
  void OnLoadedEvent();
  bool IsNotified() const { return m_isNotified; }

  // Counts a user more. Returns how many there are.
  int32_t AddRef() { return ++m_ref; }
  // Counts a user less. Returns how many there are.
  int32_t SubRef() { return --m_ref; }
  int32_t GetRef() const { return m_ref; }
  // It is there, and no error has happened.
  bool IsLoaded() const { return m_state == eResourceState::eRS_Loaded; }
  bool IsDestroyed() const { return m_state == eResourceState::eRS_Destroy; }
  // How far it is.
  eResourceState GetState() const { return m_state; }
  // Changes how far it is, and returns that. The program calls it.
  eResourceState SetState(eResourceState state) { return m_state = state; }
  // Its row of the resource list.
  const std::shared_ptr<ResInfo>& GetResInfo() const { return m_resInfo; }
  const std::string& GetFullUrl() const { return m_fullUrl; }
  // From 0 to 1.
  float GetDownLoadProcess() const { return m_fDownLoadProcess; }
  // From 0 to 1. The program calls it.
  void SetDownLoadProcess(float process) { m_fDownLoadProcess = process; }

  // How many seconds it is kept after its last release. The countdown is not reset by a new user.
  float GetCacheTime() const { return m_fCache; }
  // How many seconds it is kept after its last release.
  void SetCacheTime(float seconds) { m_fCache = seconds; }
  bool UpdatingCacheTime(float seconds);  // true when the time is over

  static void Describe(Engine::TypeInfo<Resource>& type);

  Engine::Listeners<std::shared_ptr<Resource>> m_loadedEvent;

 protected:
  void OpenOwnBundle(const Engine::WebRequest& handler);
  void TakeMainBytes();  // of the main text asset, into m_byte

  std::optional<Engine::Bytes> m_byte;

 private:
  void ReleaseBundle();

  std::shared_ptr<ResInfo> m_resInfo;
  std::string m_fullUrl;
  eResourceState m_state = eResourceState::eRS_None;
  bool m_isNotified = false;
  bool m_ownsBundle = false;  // it came by a direct request, not from DPResMgr
  Engine::Ref<Engine::Bundle> m_assertBundle;
  std::vector<std::string> m_dpResource;
  Engine::Bytes m_wwwByte;
  float m_fDownLoadProcess = 0;
  int32_t m_ref = 0;
  float m_fCache = 0;
  Engine::Ref<Engine::Object> _obj;
};

}  // namespace MavoGame
