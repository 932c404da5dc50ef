#pragma once

#include <optional>
#include <string>

#include "base/runtime/GameMistakes.h"
#include "cardbattle/sim/data/MisspeltMembers.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "engine/device/ContentMistakes.h"
#include "engine/values/Error.h"

// What one configuration text says. It is read at the first use, or ahead of it by Load, and stays. A text
// that is missing or broken counts as one that is empty.
template <class Content>
class LoadedText {
 public:
  using Reader = Content (*)(std::string_view text);

  // `type` is that of the record as which the text is written.
  LoadedText(const char* name, Reader read, const Engine::Type& type) : m_name(name), m_read(read), m_type(type) {}

  const Content& Get() {
    if (!m_content) LoadNow();
    return *m_content;
  }

  // Why the text counts as empty, beginning with its file's name; nothing when it doesn't.
  const std::optional<std::string>& Fault() {
    Get();
    return m_fault;
  }

  void Load(bool force, bool later) {
    if (m_content && !force) return;
    m_content.reset();
    if (!later) return LoadNow();
    const auto takeIfAwaited = [this, load = ++m_load](std::string_view text) {
      if (load == m_load) Take(text);
    };
    RPGBattleSkillShowModel::InitJsonConfig(m_name, false, takeIfAwaited);
  }

 private:
  void LoadNow() {
    ++m_load;  // a text that is still on its way comes too late
    SetFault("there is no such text");
    try {
      RPGBattleSkillShowModel::InitJsonConfig(m_name, true, [this](std::string_view text) { Take(text); });
    } catch (const Engine::Error& error) {
      LogFault(error);
    }
    if (!m_content) m_content.emplace();
  }

  void Take(std::string_view text) {
    try {
      m_content = m_read(text);
      m_fault.reset();
      for (const std::string& mistake : FindMisspeltMembers(text, m_type)) {
        Engine::WarnOfMistake(m_name + ".txt: " + mistake);
      }
    } catch (const Engine::FormatError& error) {
      LogFault(error);
    }
  }

  void SetFault(const std::string& reason) { m_fault = m_name + ".txt: " + reason; }
  void LogFault(const Engine::Error& error) {
    SetFault(error.Message());
    LogMistake(*m_fault);
  }

  const std::string m_name;
  const Reader m_read;
  const Engine::Type& m_type;
  std::optional<Content> m_content;
  std::optional<std::string> m_fault;
  int m_load = 0;
};
