#pragma once

#include <functional>
#include <string>

namespace Engine {

// The system's clipboard. Without a window the program has one of its own, in Application::current.
class Clipboard {
 public:
  using Reader = std::function<std::string()>;
  using Writer = std::function<void(const std::string& text)>;

  static std::string Text();
  static void SetText(const std::string& text);
  // How the system's is read and written. The window sets them; empty ones take them away.
  static void Connect(Reader reader, Writer writer);
};

}  // namespace Engine
