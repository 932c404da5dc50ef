#pragma once

#include <string>

#include "assets/update/AssetInfo.h"
#include "core/json/JSONObject.h"
#include "engine/values/Dictionary.h"

namespace Assets {

// Reads the meta, in which the server announces the current version of each package, and queues the archives of those
// that the device doesn't have. Main thread only.
class ServerMeta {
 public:
  static ServerMeta& Current();

  // Throws FormatError for a missing or misfit member, before anything is set or queued.
  void Load(const JSONObject& meta);
  const std::string& Version() const { return m_pkg_version; }
  // The entry that announced this very archive, whatever the meta says by now; no document for an unknown one.
  JSONObject EntryOf(const AssetInfo& archive) const;

 private:
  std::string m_pkg_version;
  Engine::Dictionary<std::string, std::string> m_entries;  // as JSON text, by package and digest
};

}  // namespace Assets
