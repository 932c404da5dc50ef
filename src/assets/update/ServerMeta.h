#pragma once

#include <set>
#include <string>

#include "assets/update/AssetInfo.h"
#include "core/json/JSONObject.h"
#include "engine/values/Dictionary.h"

namespace Assets {

// Reads the meta, in which the server announces the current version of each package, and queues the archives of those
// that the device doesn't have. A running game takes no packages: when the meta asks for a reload and would change
// anything, the scripts hear so, once for each version, however often the server sends it. Main thread only.
class ServerMeta {
 public:
  static ServerMeta& Current();

  // Throws FormatError for a missing or misfit member, before anything is set or queued.
  void Load(const JSONObject& meta);
  const std::string& Version() const { return m_pkg_version; }  // empty when no meta was there to load
  bool IsAnother(const JSONObject& meta) const;                 // than the one that was loaded last
  // The entry that announced this very archive, whatever the meta says by now; no document for an unknown one.
  JSONObject EntryOf(const AssetInfo& archive) const;
  // Whether it may help to take the package anew: once for each version, so that a server which lacks a file doesn't
  // keep the game loading.
  bool DoubtPackage(std::string_view package);

 private:
  void OfferReload(const std::string& content);

  std::string m_pkg_version;
  std::string m_text;                                      // of the meta
  std::set<std::string> m_offered;                         // versions of the content, since the last loading
  std::set<std::string> m_doubted;                         // packages with a version
  Engine::Dictionary<std::string, std::string> m_entries;  // as JSON text, by package and digest
};

}  // namespace Assets
