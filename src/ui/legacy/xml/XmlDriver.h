#pragma once

#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Node;
}

namespace Xml2UPrefab {

// Turns the XML description of a window, a page or a widget into nodes with today's widgets, and those into a template:
//
//   local draft = Xml2UPrefab.XmlDriver.Generate('<win n="bag"><page n="bag">...</page></win>')
//   file:write(Xml2UPrefab.XmlDriver.Write(draft))
//
// Any tag may be the root, and a child <st> is a status of its parent. The generated tree is a draft: its widgets were
// created before they had their settings, so it is written or copied before the next frame, and the copies are what the
// game shows.
class XmlDriver {
 public:
  static void Describe(Engine::TypeInfo<XmlDriver>& type);

  // The root element's node, below the parent or else the UI root. A mistake in the description throws FormatError
  // with the element's line, and no node is left behind. Unknown attributes are ignored.
  static Engine::Node* Generate(std::string_view text, Engine::Node* parent = nullptr);
  static std::string Write(const Engine::Node& node);
};

}  // namespace Xml2UPrefab
