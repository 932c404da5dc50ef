#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/content/TemplateFormat.h"

namespace Engine {

// A file that becomes an asset.
struct AssetFile {
  const std::string& path;  // with its extension
  std::vector<uint8_t> bytes;
  const AssetFinder& find;  // resolves the assets that it refers to
  // For kinds that may refer to each other cyclically: an asset stored here can be found before it is fully loaded.
  Ref<Asset>& place;
};

// What a file can become. Folders that own a kind add it in their Describe function.
struct AssetKind {
  const ClassInfo& (*classInfo)();
  std::string_view endings;  // file extensions, separated by spaces: "png jpg"
  // Throws FormatError for a damaged file.
  Asset* (*load)(AssetFile file);
  // Makes a placeholder for an asset that isn't available yet, such as a sprite whose atlas comes later. Null for most
  // kinds.
  Asset* (*expect)(std::string_view path) = nullptr;
  // Its assets hold the state of a run, so each load gives one of its own, together with those of such kinds that it
  // refers to. A file says which class derived from the kind's it is.
  bool isForOneRun = false;
};

class AssetKinds {
 public:
  // Of several kinds for one extension the first is loaded when no class is asked for: a PNG file is a texture before
  // it is a sprite. Adding a class twice changes nothing.
  static void Add(const AssetKind& kind);
  // The kind of a file that is of the wanted class; null when there is none. An unknown extension loads as bytes.
  static const AssetKind* Choose(std::string_view path, const ClassInfo& wanted);
  // The kind that makes a placeholder for a missing asset of a class, or null.
  static const AssetKind* Expecting(const ClassInfo& wanted);
};

// "UI/Foo/bar.template" is "UI/Foo/bar", "bar" and "template".
std::string_view WithoutEnding(std::string_view path);
std::string_view BareName(std::string_view path);
std::string_view EndingOf(std::string_view path);

}  // namespace Engine
