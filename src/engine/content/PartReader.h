#pragma once

#include <concepts>

#include "engine/content/AssetKinds.h"
#include "engine/content/FieldReader.h"
#include "engine/scene/Scene.h"
#include "engine/values/ClassInfo.h"

namespace Engine {

// Reads an asset that is made of parts: the outermost element names its class, the elements in it name fields or the
// classes of its parts.
class PartReader : public FieldReader {
 public:
  explicit PartReader(const AssetFile& file)
      : FieldReader({reinterpret_cast<const char*>(file.bytes.data()), file.bytes.size()}, file.path, file.find) {}

  // An object of the class that the element names, or null after a line in the log. Its fields are still to be read.
  template <std::derived_from<Object> Base>
  Base* Make(pugi::xml_node element) const {
    return static_cast<Base*>(Make(element, ClassOf<Base>()));
  }

  // Parts are read into the asset by `readParts`. Throws FormatError when the file doesn't describe such an asset.
  template <std::derived_from<Asset> Base, class ReadParts>
  static Base* Load(const AssetFile& file, const ReadParts& readParts) {
    PartReader reader(file);
    const pugi::xml_node root = reader.Parse();
    Base* asset = reader.Make<Base>(root);
    if (!asset) throw FormatError(file.path + ": the asset is not a " + std::string(ClassOf<Base>().Name()));
    asset->SetName(BareName(file.path));
    file.place = asset;
    try {
      readParts(reader, root, *asset);
    } catch (...) {
      DestroyNow(asset);
      throw;
    }
    return asset;
  }

  // Loads an asset that has only fields and no parts.
  template <std::derived_from<Asset> Kind>
  static Asset* LoadFields(AssetFile file) {
    return Load<Kind>(file, [](PartReader& reader, pugi::xml_node root, Kind& asset) {
      reader.ReadFields(root, asset);
      reader.JoinReferences([](const std::string&, const ClassInfo&) { return nullptr; });
    });
  }

 private:
  Object* Make(pugi::xml_node element, const ClassInfo& base) const;
};

// A default-constructed object of the same class.
template <std::derived_from<Object> T>
T* MakeAnother(const T& original) {
  const ClassInfo& info = original.Class();
  return static_cast<T*>(info.asObject(info.create()));
}

}  // namespace Engine
