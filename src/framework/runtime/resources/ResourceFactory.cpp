/*
 * Turns an id, a name or a description into a request to NewResourceMgr, and prints the manager's
 * live and parked resources as text. The id and name overloads look up the description and pass it
 * to the third overload, which alone asks the manager to load. Failed lookups end here and never
 * reach it.
 */
#include "framework/runtime/resources/ResourceFactory.h"

#include "engine/content/Resources.h"
#include "engine/values/Format.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/runtime/resources/NewResourceMgr.h"

namespace MavoGame {
namespace {

// One resource "icon" with two users and a gap of two spaces gives "数量：1", then "0.[引用：2]  icon"
// on the next line. Numbering starts at 0.
std::string ListResources(const NewResourceMgr::Resources& resources, std::string_view gap) {
  if (resources.IsEmpty()) return "";
  std::string text = "数量：" + std::to_string(resources.Count());
  int32_t number = 0;
  for (const auto& [name, res] : resources)
    text += Engine::Format("\n{0}.[引用：{1}]{2}{3}", number++, res->GetRef(), gap, name);
  return text + '\n';
}

}  // namespace

std::shared_ptr<Resource> ResourceFactory::LoadResource(int32_t resID, ResourceCallback callback) {
  if (resID == 0) return nullptr;
  if (std::shared_ptr<ResInfo> info = ResourceList::GetResInfo(resID))
    return LoadResource(std::move(info), std::move(callback));
  // Runs before the caller has received the return value, so the callback can't rely on a variable
  // assigned from it.
  callback(nullptr);
  return nullptr;
}

std::shared_ptr<Resource> ResourceFactory::LoadResource(std::string_view strResName, ResourceCallback callback) {
  std::shared_ptr<ResInfo> info = ResourceList::GetResInfo(strResName);
  // A description without a URL counts as a miss here.
  if (info && !info->strUrl.empty()) return LoadResource(std::move(info), std::move(callback));
  callback(nullptr);
  return nullptr;
}

std::shared_ptr<Resource> ResourceFactory::LoadResource(std::shared_ptr<ResInfo> info, ResourceCallback callback) {
  return NewResourceMgr::Required().LoadResource(info, std::move(callback));
}

void ResourceFactory::UnLoadResource(std::shared_ptr<Resource> res, bool atOnce) {
  if (res) NewResourceMgr::Required().UnLoadResource(std::move(res), atOnce);
}

void ResourceFactory::GC() {
  Engine::Resources::UnloadUnused();
  for (int round = 0; round < 3; ++round) Engine::Resources::ReclaimMemory();
}

std::string ResourceFactory::GetLoadResource() const {
  return ListResources(NewResourceMgr::Required().LiveResources(), "  ");
}

std::string ResourceFactory::GetUnLoadResource() const {
  return ListResources(NewResourceMgr::Required().ParkedResources(), " ");
}

}  // namespace MavoGame
