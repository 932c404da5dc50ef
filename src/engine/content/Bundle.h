#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Archive.h"
#include "engine/content/AssetStore.h"
#include "engine/content/LoadRequest.h"

namespace Engine {

// One file with named assets, which may lie anywhere inside a larger one. The same file may be open several times, each
// time with assets of its own.
class Bundle final : public Asset {
 public:
  static void Describe(TypeInfo<Bundle>& type);

  // Null for a missing file; throws FormatError for a damaged one. The path may also be the URL of a file in the
  // installed package: jar:file://<archive>!/<entry>.
  static Bundle* Open(const std::string& path, int64_t offset = 0);
  static Bundle* FromBytes(std::vector<uint8_t> bytes);
  // Opens a file of assets in a later frame.
  static std::shared_ptr<LoadRequest> OpenLater(const std::string& path, int64_t offset = 0);
  static const std::vector<Bundle*>& All();  // the open bundles, in the order of opening

  // Whether it has an asset of that bare name or stored path, without case.
  bool Has(std::string_view name) const { return m_store.Has(name); }
  // Null when there is none; damaged assets throw FormatError.
  template <class T = Asset>
  T* Load(std::string_view name) {
    return static_cast<T*>(Load(name, ClassOf<T>()));
  }
  // The asset of that name in the bundle, or nil. `wanted` names a class when there are several of one name.
  Asset* Load(std::string_view name, const ClassInfo& wanted) { return m_store.Load(name, wanted); }
  // All assets of the bundle, or those of a class.
  std::vector<Asset*> LoadAll(const ClassInfo& wanted = ClassOf<Asset>()) { return m_store.LoadAll(wanted); }
  // Loads an asset in a later frame.
  std::shared_ptr<LoadRequest> LoadLater(std::string_view name, const ClassInfo& wanted = ClassOf<Asset>());
  const std::vector<std::string>& AssetNames() const { return m_store.Files(); }  // stored paths

  // Closes the bundle. With `withAssets` its assets are destroyed, and fields that hold one read as null; otherwise
  // their holders keep them.
  void Unload(bool withAssets);

  AssetStore& Store() { return m_store; }

 private:
  template <class T, class... Args>
  friend T* New(Args&&... args);
  Bundle(std::string_view name, std::unique_ptr<Archive> archive);
  void AtDestruction() override;

  std::unique_ptr<Archive> m_archive;
  AssetStore m_store;
};

}  // namespace Engine
