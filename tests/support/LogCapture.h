#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/device/LogControl.h"

// Takes every line of the log while it lives, in place of standard error. Texts are compared byte for byte.
class LogCapture {
 public:
  LogCapture();
  ~LogCapture();
  LogCapture(const LogCapture&) = delete;
  LogCapture& operator=(const LogCapture&) = delete;

  std::vector<Engine::LogLine> Lines() const;
  std::vector<std::string> Texts() const;
  std::vector<std::string> Texts(Engine::LogType type) const;
  std::vector<std::string> Texts(Engine::LogType type, Engine::LogSource source) const;
  bool Has(Engine::LogType type, std::string_view text) const;
  void Clear();

 private:
  template <class Condition>
  std::vector<std::string> TextsWhere(Condition condition) const;

  mutable std::mutex m_mutex;
  std::vector<Engine::LogLine> m_lines;
  Engine::LogControl::Output m_before;
};
