/*
 * Collects the parent folders of all packs and looks through their subfolders for large packages
 * that no pack is named after. All of them are named in one error, as "name=folder". Without packs
 * there is nothing to look through, so nothing is thrown.
 */
#include "assets/publish/InstallPackSet.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "assets/bundles/GooglePackConfig.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"

namespace Assets {

void CheckInstallPacks(std::span<const Engine::Packer::Pack> packs) {
  std::set<std::filesystem::path> shipped;
  for (const Engine::Packer::Pack& pack : packs) {
    std::filesystem::path folder = std::filesystem::absolute(pack.folder).lexically_normal();
    // A path that ends in a slash has an empty file name, and parent_path() would only strip the
    // slash: "/a/ui/" has to become "/a/ui" first, so that its parent is "/a".
    if (!folder.has_filename()) folder = folder.parent_path();  // "ui/"
    shipped.insert(folder.parent_path());
  }
  std::string missing;
  for (const std::filesystem::path& folder : shipped) {
    for (const std::string& package : Engine::Files::ListFolders(folder)) {
      const std::string name = GooglePackConfig::GetPackName("", package);
      const bool isJoined = std::ranges::count(packs, name, &Engine::Packer::Pack::name) > 0;
      if (!isJoined && GooglePackConfig::IsLarge(package)) missing += " " + name + "=" + (folder / package).string();
    }
  }
  if (!missing.empty()) {
    throw Engine::FormatError("A game with an install pack reads all large packages from it. Add:" + missing);
  }
}

}  // namespace Assets
