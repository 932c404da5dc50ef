#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Makes what Bundle, Manifest and InstallPacks read.
class Packer {
 public:
  // A bundle of all files in a folder. Their stored paths begin with `prefix`: "ui/foo/" makes "ui/foo/bar.template".
  static void PackFolder(const std::string& folder, std::string_view prefix, std::string_view name,
                         const std::string& target);
  // The bytes of such a bundle, with the folders below it too.
  static std::vector<uint8_t> BundleOf(const std::string& folder, std::string_view prefix, std::string_view name);
  static std::vector<uint8_t> BundleOfFile(const std::string& path, std::vector<uint8_t> bytes, std::string_view name);

  // Each folder below `source` that has files of its own becomes a bundle in `target`, named after its path: ui/foo is
  // "ui%foo.assetbundle". A further bundle "manifest.assetbundle" holds the manifest of them. Returns the names.
  static std::vector<std::string> PackTree(const std::string& source, const std::string& target);

  // Puts all files of each folder into one pack file beside the others, and writes the index that says where each lies.
  struct Pack {
    std::string name;
    std::string folder;
  };
  static void JoinPacks(const std::vector<Pack>& packs, const std::string& target, const std::string& indexName);
};

}  // namespace Engine
