/*
 * Swaps the log's output for one that stores lines under a mutex, since they may come from several
 * threads. The filters work on a copy of the lines, so the lock is held only while copying.
 */
#include "support/LogCapture.h"

#include <algorithm>

using namespace Engine;

LogCapture::LogCapture() {
  m_before = LogControl::SetOutput([this](const LogLine& line) {
    std::lock_guard lock(m_mutex);
    m_lines.push_back(line);
  });
}

LogCapture::~LogCapture() {
  // Puts back the output found at the start, so nested captures must end in reverse order.
  LogControl::SetOutput(m_before);
}

std::vector<LogLine> LogCapture::Lines() const {
  std::lock_guard lock(m_mutex);
  return m_lines;
}

// The condition runs outside the lock, on lines as they were at the call; later ones don't show
// up.
template <class Condition>
std::vector<std::string> LogCapture::TextsWhere(Condition condition) const {
  std::vector<std::string> texts;
  for (const LogLine& line : Lines()) {
    if (condition(line)) texts.push_back(line.text);
  }
  return texts;
}

std::vector<std::string> LogCapture::Texts() const {
  return TextsWhere([](const LogLine&) { return true; });
}
std::vector<std::string> LogCapture::Texts(LogType type) const {
  return TextsWhere([=](const LogLine& line) { return line.type == type; });
}
std::vector<std::string> LogCapture::Texts(LogType type, LogSource source) const {
  return TextsWhere([=](const LogLine& line) { return line.type == type && line.source == source; });
}

bool LogCapture::Has(LogType type, std::string_view text) const {
  const std::vector<std::string> texts = Texts(type);
  return std::find(texts.begin(), texts.end(), text) != texts.end();
}

void LogCapture::Clear() {
  std::lock_guard lock(m_mutex);
  m_lines.clear();
}
