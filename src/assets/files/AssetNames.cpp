/*
 * Builds and takes apart the names of content by plain text work, without touching a file. The
 * functions that return a string_view point into their argument, so the caller must keep that text
 * alive.
 */
#include "assets/files/AssetNames.h"

#include <algorithm>

namespace Assets {

std::string_view NameOfKey(std::string_view key) {
  return key.substr(0, key.find(SPLIT));
}

std::string_view ParamOfKey(std::string_view key) {
  const size_t split = key.find(SPLIT);
  // NameOfKey cuts the rest at a second separator: "a---.zip---x" gives ".zip".
  return split == key.npos ? std::string_view() : NameOfKey(key.substr(split + std::string_view(SPLIT).size()));
}

std::string ZippedKey(std::string_view name, std::string_view param) {
  // The feature joins the name, not the parameters: "ui%shop.assetbundle" with ".option" gives
  // "ui%shop.assetbundle.zip---.option".
  return std::string(name).append(FEATURE_ZIP).append(SPLIT).append(param);
}

std::string NameOfPath(std::string_view path) {
  std::string name(path);
  std::ranges::replace(name, '/', '%');
  return name;
}

std::string BundleKey(std::string_view path) {
  return NameOfPath(path).append(kBundleExtension);
}

std::string ShippedName(std::string_view name) {
  std::string shipped(name);
  std::ranges::replace(shipped, '%', '@');
  return shipped;
}

std::string ArchiveName(std::string_view package, std::string_view baseVersion) {
  return std::string(package).append(".").append(baseVersion).append(".zip");
}

std::string FileListName(std::string_view package) {
  return std::string("op_").append(package).append(".json");
}

bool IsSafeName(std::string_view name) {
  const auto isSeparator = [](char character) { return character == '/' || character == '\\' || character == '\0'; };
  return !name.empty() && name != "." && name != ".." && std::ranges::none_of(name, isSeparator);
}

std::string_view AfterLast(std::string_view text, char separator) {
  // Without a separator rfind gives npos, and npos + 1 wraps to 0, which keeps the whole text.
  return text.substr(text.rfind(separator) + 1);
}

std::string_view BeforeLast(std::string_view text, char separator) {
  return text.substr(0, text.rfind(separator));
}

}  // namespace Assets
