#pragma once

#include <cstdint>
#include <string>

#include "core/json/JSONObject.h"
#include "engine/values/Value.h"

// Puts the tables that came with the game's content among those of the server, and keeps what the server pushes about
// newer content.
class SvrMetaManager {
 public:
  static void Init();

  // The designers' tables, then the texts in the player's language. Those of a file that was read stay when the other
  // one fails.
  static bool LoadStaticFiles();
  static bool LoadStaticDataPB(const Engine::Bytes& bytes);

  // The description of the newest content, as the server last sent it; a `null` before.
  static JSONObject GetMetaData() { return m_meta_data; }
  static void SetMetaData(const Engine::Bytes& json) { m_meta_data = JSONObject(json, false); }
  static void UpdateMeta(Engine::Table parameters = nullptr);
  // Lets the scripts know of newer content that wants a reload. Nothing happens before the login is over.
  static void OfferReload();

  // The version of the content on this device.
  static const std::string& MetaVersion() { return m_meta_version; }
  static void SetMetaVersion(std::string version) { m_meta_version = std::move(version); }

  static void Describe(Engine::TypeInfo<SvrMetaManager>& type);

 private:
  static inline JSONObject m_meta_data;
  static inline int64_t m_last_seq = -1;        // of that description
  static inline int32_t m_last_generation = 0;  // of that number, as in BinDatabase
  static inline std::string m_meta_version;
};
