#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// The privacy notice of Apple's phones. This platform has none to show.
class PrivacyAlert {
 public:
  // A mark "{label@url}". Its braces' positions in the input count 16-bit units.
  struct LinkItem {
    int32_t startIndex = 0, endIndex = 0;
    std::string label, url;

    static void Describe(Engine::TypeInfo<LinkItem>& type);
  };

  static inline Engine::Callback<void(std::string buttonName)> onClickButton;
  static inline Engine::Callback<void(std::string url)> onClickLink;

  static void Show(const std::string& /*title*/, const std::string& /*content*/, const std::string& /*btnName*/) {}
  // The text with each mark of a web link replaced by its label. Other marks stay.
  static std::string ParseText(std::string_view text, std::vector<LinkItem>& items);

  static void Describe(Engine::TypeInfo<PrivacyAlert>& type);
};
