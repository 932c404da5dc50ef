#pragma once

#include <string>
#include <utility>
#include <vector>

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/data/BattleConfig.h"

// Writes down what battles tell the scripts. It can give the configuration other values than the plain files have: the
// text `from` becomes `to`.
class ChangedHost : public BattleHost {
 public:
  explicit ChangedHost(std::string from = "", std::string to = "")
      : m_files(BattleHost::Current()), m_from(std::move(from)), m_to(std::move(to)) {
    Use(*this);
  }
  ~ChangedHost() override { Use(m_files); }

  std::optional<std::string> ReadText(std::string_view name) override {
    std::optional<std::string> text = m_files.ReadText(name);
    const size_t place = m_from.empty() || !text ? std::string::npos : text->find(m_from);
    if (place != std::string::npos) text->replace(place, m_from.size(), m_to);
    return text;
  }
  void BroadcastToLua(std::string_view message, std::string_view payload) override {
    messages.emplace_back(message, payload);
  }

  std::vector<std::pair<std::string, std::string>> messages;

 private:
  static void Use(BattleHost& host) {
    BattleHost::PlugIn(&host);
    RPGBattleConfig::ReloadConfig();
  }

  BattleHost& m_files;
  const std::string m_from, m_to;
};
