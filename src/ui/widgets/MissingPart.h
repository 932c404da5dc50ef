#pragma once

#include <string_view>

namespace Engine {
class Component;
}

namespace Widgets {

// The error of a widget whose template lacks a node or component that it needs. It is logged once, however often the
// widget runs into it.
class MissingPart {
 public:
  // True when the part is there: `if (!m_missing.Check(label, *this, "Text")) return;`
  bool Check(const void* part, const Engine::Component& widget, std::string_view name);

 private:
  bool m_isReported = false;
};

}  // namespace Widgets
