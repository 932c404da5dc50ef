#pragma once

#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Text;
}

// Keeps the plain text on its node from breaking at blanks, and ends it with "..." when it doesn't fit.
class MVUITextExtension final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUITextExtension>& type);

  // The dots take the place of the last character that is seen; the result is not measured again.
  void SetTextWithEllipsis(std::u16string_view value);

  void OnCreated() override;

 private:
  void FitText();

  Engine::Ref<Engine::Text> m_text;
  bool m_isSettingText = false;
};
