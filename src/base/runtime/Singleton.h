#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/FreshState.h"
#include "engine/values/Dictionary.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/TypeInfoFwd.h"

// The managers of the fight: each is one object, made once, registered under a name and driven by its registry.
namespace MavoGame {

// Base of the managers that are made once, and stepped with the game.
class BaseSingleton {
 public:
  virtual ~BaseSingleton() = default;

  // Whether the registry passes frames and steps on; beginning and end come to all.
  bool AutoUpdate() const { return m_autoUpdate; }
  void SetAutoUpdate(bool autoUpdate) { m_autoUpdate = autoUpdate; }

  virtual void Init() {}
  virtual void Update(float /*fTime*/, float /*fDTime*/) {}
  virtual void LateUpdate(float /*fTime*/, float /*fDTime*/) {}
  virtual void FixedUpdate() {}
  virtual void Destroy() {}

  static void Describe(Engine::TypeInfo<BaseSingleton>& type);

 private:
  bool m_autoUpdate = false;
};

// Derive as `class SpawnMgr : public ServerSingleton<SpawnMgr>`.
template <class T>
class ServerSingleton : public BaseSingleton {
 public:
  // Null until it has been made.
  static T* Instance() { return Slot().get(); }
  // For callers that cannot do without it: throws NullReference until then.
  static T& Required() {
    if (!Instance()) throw Engine::NullReference(std::string(Engine::CppName<T>()) + " has not been created yet");
    return *Instance();
  }
  // Later calls give the same object and leave its flag. It lives to the end of the program, over all battles.
  static T* CreateInstance(bool isUpdate) {
    if (!Instance()) {
      Slot().reset(new T());
      Instance()->SetAutoUpdate(isUpdate);
    }
    return Instance();
  }

 private:
  static std::unique_ptr<T>& Slot() {
    struct State {
      std::unique_ptr<T> m_Instance;
    };
    return Engine::FreshState<State>().m_Instance;
  }
};

// A registry, itself a single object: `class ClientMgr : public SingletonManager<ClientMgr>`.
// Calls go in the order of adding. An error of one singleton ends the round and reaches the caller.
template <class T>
class SingletonManager {
 public:
  virtual ~SingletonManager() = default;

  static T* Instance() {
    struct State {
      std::unique_ptr<T> instance;
    };
    std::unique_ptr<T>& instance = Engine::FreshState<State>().instance;
    if (!instance) instance.reset(new T());
    return instance.get();
  }

  // A name that is taken keeps its first singleton.
  void AddSingleton(std::string_view strType, BaseSingleton* sin) {
    if (!m_mapStringSingle.Contains(strType)) m_mapStringSingle.Add(std::string(strType), sin);
  }
  void RemoveSingleton(std::string_view strType) { m_mapStringSingle.Remove(strType); }

  virtual void Init() {
    for (const auto& [name, singleton] : m_mapStringSingle) singleton->Init();
  }
  virtual void Update(float fTime, float fDTime) {
    for (const auto& [name, singleton] : m_mapStringSingle) {
      if (singleton->AutoUpdate()) singleton->Update(fTime, fDTime);
    }
  }
  virtual void LateUpdate(float fTime, float fDTime) {
    for (const auto& [name, singleton] : m_mapStringSingle) {
      if (singleton->AutoUpdate()) singleton->LateUpdate(fTime, fDTime);
    }
  }
  virtual void FixedUpdate() {
    for (const auto& [name, singleton] : m_mapStringSingle) {
      if (singleton->AutoUpdate()) singleton->FixedUpdate();
    }
  }
  virtual void Destroy() {
    for (const auto& [name, singleton] : m_mapStringSingle) singleton->Destroy();
    m_mapStringSingle.Clear();
  }

 private:
  Engine::Dictionary<std::string, BaseSingleton*> m_mapStringSingle;
};

}  // namespace MavoGame
