/*
 * Opens bundles from a path, a package URL or bytes, and keeps the list of those that are open.
 * Each way ends in the constructor, which gives the archive's names to the asset store and enters
 * the bundle in g_open. The deferred variants run the same Open and Load inside a LoadRequest.
 */
#include "engine/content/Bundle.h"

#include <algorithm>

#include "engine/content/BundleHead.h"
#include "engine/content/LoadControl.h"
#include "engine/device/Files.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

std::vector<Bundle*> g_open;

// Small bundles are read whole: the game holds hundreds of them, and the system allows only so many open files.
constexpr int64_t kMostWhole = 64 * 1024;

[[noreturn]] void ThrowNothingThere(const std::string& path) {
  throw FormatError("\"" + path + "\" ends before the bundle begins");
}

}  // namespace

// The store's initializer already uses m_archive, so that member must stay declared before
// m_store. The reader captures `this`, which ties the store to this very object.
Bundle::Bundle(std::string_view name, std::unique_ptr<Archive> archive)
    : m_archive(std::move(archive)),
      m_store(m_archive->Names(), AssetStore::Names::PathsAndBareNames,
              [this](size_t place) { return m_archive->Read(place); }) {
  SetName(name);
  g_open.push_back(this);
}

Bundle* Bundle::Open(const std::string& path, int64_t offset) {
  LoadControl::ThrowIfToFail(path);
  if (path.starts_with("jar:")) {
    WebRequest shipped(path);
    shipped.Send();
    shipped.Wait();
    if (shipped.HasFailed()) return nullptr;
    const std::vector<uint8_t>& bytes = shipped.Data();
    if (offset < 0 || offset > static_cast<int64_t>(bytes.size())) ThrowNothingThere(path);
    return FromBytes({bytes.begin() + offset, bytes.end()});
  }
  if (!Files::Exists(path)) return nullptr;
  // Negative when the offset lies beyond the end of the file.
  const int64_t available = Files::Size(path) - offset;
  if (offset < 0 || available < 0) ThrowNothingThere(path);
  const auto head = BundleHead::Read(ReadRange(path, offset, std::min(available, BundleHead::kMostBytes)), available);
  // The stored length includes the head: with offset 100, a head of 22 bytes and a length of 1000,
  // the archive starts at 122 and has 978 bytes.
  const int64_t start = offset + head.Size(), length = head.length - head.Size();
  auto archive = head.length <= kMostWhole ? std::make_unique<Archive>(ReadRange(path, start, length))
                                           : std::make_unique<Archive>(path, start, length);
  return New<Bundle>(head.name, std::move(archive));
}

Bundle* Bundle::FromBytes(std::vector<uint8_t> bytes) {
  const auto head = BundleHead::Read(bytes, static_cast<int64_t>(bytes.size()));
  // Bytes after head.length belong to the surrounding file and are left out.
  std::vector<uint8_t> archive(bytes.begin() + head.Size(), bytes.begin() + head.length);
  return New<Bundle>(head.name, std::make_unique<Archive>(std::move(archive)));
}

std::shared_ptr<LoadRequest> Bundle::OpenLater(const std::string& path, int64_t offset) {
  return LoadRequest::Begin(path, [path, offset]() -> std::vector<Asset*> { return {Open(path, offset)}; });
}

const std::vector<Bundle*>& Bundle::All() {
  return g_open;
}

std::shared_ptr<LoadRequest> Bundle::LoadLater(std::string_view name, const ClassInfo& wanted) {
  // The name is copied because the caller's view may be gone by the time this runs; `wanted` is
  // held by reference and must outlive the request. A bundle destroyed in the meantime yields
  // null.
  return LoadRequest::Begin(name, [bundle = Ref<Bundle>(this), name = std::string(name), &wanted] {
    return std::vector<Asset*>{bundle ? bundle->Load(name, wanted) : nullptr};
  });
}

void Bundle::Unload(bool withAssets) {
  LoadControl::NoteUnloaded(Name());
  if (withAssets) {
    // Loaded() returns a list of its own, so destroying assets does not disturb the loop.
    for (Asset* asset : m_store.Loaded()) {
      LoadControl::NoteUnloaded(asset->Name());
      DestroyNow(asset);
    }
  }
  DestroyNow(this);
}

void Bundle::AtDestruction() {
  std::erase(g_open, this);
}

}  // namespace Engine
