/*
 * Packs folders of files into bundles, each a head followed by a zip archive, and joins finished
 * files into larger packs with a JSON index. ReadFolder brings files into memory as zip entries,
 * and MakeBundle turns the entries into the bytes of a bundle. PackTree also describes its bundles
 * in a manifest, with a hash from HashOf and the other bundles that the templates in them refer to
 * from DependenciesOf.
 */
#include "engine/content/Packer.h"

#include <nettle/md5.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <set>

#include "engine/content/AssetKinds.h"
#include "engine/content/BundleHead.h"
#include "engine/content/Manifest.h"
#include "engine/content/ZipWriter.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

constexpr std::string_view kBundleEnding = ".assetbundle";

std::vector<uint8_t> MakeBundle(std::string_view name, const std::vector<ZipEntry>& files) {
  if (files.empty()) throw ArgumentError("The bundle \"" + std::string(name) + "\" would be empty");
  const std::vector<uint8_t> archive = WriteZip(files);
  BundleHead head{0, std::string(name)};
  // The length covers the head as well as the archive: a head of 40 bytes before an archive of
  // 1000 gives 1040. It has to be set before the head is written.
  head.length = head.Size() + static_cast<int64_t>(archive.size());
  std::vector<uint8_t> bytes = head.Write();
  bytes.insert(bytes.end(), archive.begin(), archive.end());
  return bytes;
}

// The prefix is put before each name as it is, so it has to end with a slash if it stands for a
// folder.
std::vector<ZipEntry> ReadFolder(const std::string& folder, std::string_view prefix, bool withAllBelow = false) {
  std::vector<ZipEntry> files;
  for (const std::string& name : withAllBelow ? Files::ListFilesBelow(folder) : Files::ListFiles(folder)) {
    files.push_back({std::string(prefix) + name, Files::ReadBytes(folder + "/" + name)});
  }
  return files;
}

// Hashes paths and contents instead of the finished archive. The order of the files counts too.
std::string HashOf(const std::vector<ZipEntry>& files) {
  md5_ctx context;
  md5_init(&context);
  for (const ZipEntry& file : files) {
    // The zero at the end of the path is hashed with it. It separates path and content, so that
    // "ab" with "c" differs from "a" with "bc".
    md5_update(&context, file.path.size() + 1, reinterpret_cast<const uint8_t*>(file.path.c_str()));
    md5_update(&context, file.bytes.size(), file.bytes.data());
  }
  uint8_t digest[MD5_DIGEST_SIZE];
  md5_digest(&context, sizeof(digest), digest);
  return ToHexadecimal(digest);
}

// Any value in a template that equals an asset's path counts as a reference to that asset.
void CollectNames(const pugi::xml_node& element, std::set<std::string>& names) {
  for (const pugi::xml_attribute attribute : element.attributes()) {
    const std::string_view value = attribute.value();
    // A part behind '#' is cut off: "Atlas/Common#btn_red" gives "atlas/common". Lower case is
    // needed because the keys of `bundleOfAsset` have it. Values without a slash are passed over.
    if (value.find('/') != value.npos) names.insert(ToLower(value.substr(0, value.rfind('#'))));
  }
  for (const pugi::xml_node child : element.children()) CollectNames(child, names);
}

// Gives the names sorted and without duplicates, and never the bundle's own. Values that name no
// packed asset drop out at the lookup. A template that is not XML ends the packing with a
// FormatError.
std::vector<std::string> DependenciesOf(const std::vector<ZipEntry>& files, const std::string& own,
                                        const std::map<std::string, std::string>& bundleOfAsset) {
  std::set<std::string> names, bundles;
  for (const ZipEntry& file : files) {
    if (EndingOf(file.path) != "template") continue;
    pugi::xml_document document;
    const auto result = document.load_buffer(file.bytes.data(), file.bytes.size());
    if (!result) throw FormatError(file.path + ": " + result.description());
    CollectNames(document, names);
  }
  for (const std::string& name : names) {
    const auto found = bundleOfAsset.find(name);
    if (found != bundleOfAsset.end() && found->second != own) bundles.insert(found->second);
  }
  return {bundles.begin(), bundles.end()};
}

}  // namespace

void Packer::PackFolder(const std::string& folder, std::string_view prefix, std::string_view name,
                        const std::string& target) {
  Files::WriteSafely(target, MakeBundle(name, ReadFolder(folder, prefix)));
}

std::vector<uint8_t> Packer::BundleOf(const std::string& folder, std::string_view prefix, std::string_view name) {
  return MakeBundle(name, ReadFolder(folder, prefix, true));
}

std::vector<uint8_t> Packer::BundleOfFile(const std::string& path, std::vector<uint8_t> bytes, std::string_view name) {
  return MakeBundle(name, {{path, std::move(bytes)}});
}

// Works in two passes: a template may refer to an asset in any folder, so `bundleOfAsset` must be
// complete before the first dependencies are looked up.
std::vector<std::string> Packer::PackTree(const std::string& source, const std::string& target) {
  std::map<std::string, std::vector<ZipEntry>> bundles;
  std::map<std::string, std::string> bundleOfAsset;  // by path in lower case, without extension
  for (const auto& entry : std::filesystem::recursive_directory_iterator(source)) {
    // The iterator doesn't give `source` itself, so files that lie directly in it go into no
    // bundle.
    if (!entry.is_directory()) continue;
    const std::string path = entry.path().lexically_relative(source).generic_string();
    const std::string name = ToLower(Replace(path, "/", "%"));
    // Takes only the folder's own files, since folders below it get their own turn. The stored
    // paths keep their case: the folder "UI/Foo" becomes the bundle "ui%foo" with files such as
    // "UI/Foo/bar.template".
    std::vector<ZipEntry> files = ReadFolder(entry.path(), path + "/");
    if (files.empty()) continue;
    for (const ZipEntry& file : files) bundleOfAsset.emplace(ToLower(WithoutEnding(file.path)), name);
    bundles.emplace(name, std::move(files));
  }

  Files::CreateFolder(target);
  std::vector<std::string> names;
  std::vector<Manifest::Entry> entries;
  // The map is sorted by name, so the manifest has the same order whatever order the file system
  // gave.
  for (const auto& [name, files] : bundles) {
    Files::WriteSafely(target + "/" + name + std::string(kBundleEnding), MakeBundle(name, files));
    entries.push_back({name, HashOf(files), DependenciesOf(files, name, bundleOfAsset)});
    names.push_back(name);
  }
  const std::string text = Manifest::Write(entries);
  const ZipEntry manifest{std::string(Manifest::kName) + ".manifest", {text.begin(), text.end()}};
  // The manifest is a bundle like the others but is not in the returned names.
  Files::WriteSafely(target + "/manifest" + std::string(kBundleEnding), MakeBundle("manifest", {manifest}));
  return names;
}

void Packer::JoinPacks(const std::vector<Pack>& packs, const std::string& target, const std::string& indexName) {
  Files::CreateFolder(target);
  rapidjson::StringBuffer text;
  rapidjson::Writer<rapidjson::StringBuffer> index(text);
  const auto writeText = [&](const std::string& value) { index.String(value.c_str(), value.size()); };
  index.StartObject();
  index.Key("packs");
  index.StartArray();
  for (const Pack& pack : packs) {
    index.StartObject();
    index.Key("name");
    writeText(pack.name);
    index.Key("assets");
    index.StartArray();
    FileWriter file(target + "/" + pack.name);
    // Files lie end to end without gaps, so each offset is the sum of the sizes before it: files
    // of 10, 5 and 7 bytes begin at 0, 10 and 15. It starts again at 0 for each pack.
    int64_t offset = 0;
    for (const ZipEntry& stored : ReadFolder(pack.folder, "")) {
      file.Write(stored.bytes);
      index.StartObject();
      index.Key("path");  // the game asks for "ui@foo.assetbundle"
      writeText(ToLower(Replace(stored.path, "%", "@")));
      index.Key("offet");
      index.Int64(offset);
      index.Key("size");
      index.Int64(static_cast<int64_t>(stored.bytes.size()));
      index.EndObject();
      offset += static_cast<int64_t>(stored.bytes.size());
    }
    index.EndArray();
    index.EndObject();
  }
  index.EndArray();
  index.EndObject();
  // The index is written after the packs, when all offsets are known.
  Files::WriteSafely(target + "/" + indexName, std::string_view(text.GetString(), text.GetSize()));
}

}  // namespace Engine
