#pragma once

#include "core/files/PackageFiles.h"
#include "data/tables/ContentMeta.h"

namespace Assets {

// Scripts and static tables come from the content packages through Load.
class ContentFiles final : public PackageFiles {
 public:
  std::optional<std::vector<uint8_t>> LoadBytes(std::string_view package, std::string_view name) override;
  std::optional<std::string> LoadText(std::string_view package, std::string_view name) override;
};

// A meta that the server pushes after the login may ask for a reload.
class PushedMeta final : public ContentMeta {
 public:
  void ReadAgain() override;
};

}  // namespace Assets
