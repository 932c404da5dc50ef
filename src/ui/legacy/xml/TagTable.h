#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/values/EnumInfo.h"
#include "ui/legacy/xml/XmlBase.h"
#include "ui/widgets/layout/MVUIUtils.h"

namespace Xml2UPrefab {

// The tags by name: that of XmlListView is "list_view".
class TagTable {
 public:
  template <class... Tags>
  void Add() {
    (m_makers.emplace(TagName(Engine::CppName<Tags>()),
                      []() -> std::unique_ptr<XmlBase> { return std::make_unique<Tags>(); }),
     ...);
  }

  // Null for an unknown name.
  std::unique_ptr<XmlBase> Make(const std::string& tag) const {
    const auto maker = m_makers.find(tag);
    return maker == m_makers.end() ? nullptr : maker->second();
  }

 private:
  static std::string TagName(std::string_view className) {
    constexpr std::string_view kPrefix = "::Xml";
    return MVUIUtils::Camel2Under(className.substr(className.rfind(kPrefix) + kPrefix.size()));
  }

  std::map<std::string, std::unique_ptr<XmlBase> (*)()> m_makers;
};

// Each file of tags adds its own.
void AddPageTags(TagTable& tags);
void AddBoxTags(TagTable& tags);
void AddListTags(TagTable& tags);
void AddButtonTags(TagTable& tags);
void AddPictureTags(TagTable& tags);
void AddTextTags(TagTable& tags);

}  // namespace Xml2UPrefab
