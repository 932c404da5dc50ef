#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/values/TypeInfoFwd.h"

// The current player and server, which requests, logs and purchases name.
class UtilUserData {
 public:
  static void Init();  // forgets server, kingdom, alliance and ExtraInfo

  // The scripts call it after a login and when the player changes the server. Logs name it.
  static void SwitchServer(int32_t server) { m_current_server = server; }
  // -1 before the scripts have said it.
  static int32_t GetServerId() { return m_current_server; }
  // The scripts call it when the player enters a kingdom.
  static void SwitchKindom(int32_t kingdom) { m_current_kindom = kingdom; }
  // The kingdom of the player; -1 before the scripts have said it.
  static int32_t GetKindomId() { return m_current_kindom; }
  // The scripts' number for the scene that is shown.
  static void SetCurScene(int32_t scene) { m_cur_scene = scene; }
  // What SetCurScene has set.
  static int32_t GetCurScene() { return m_cur_scene; }
  // Logs name it; 0 is none.
  static void SetAllianceId(int32_t alliance) { m_aid = alliance; }
  // The player's alliance; 0 is none.
  static int32_t GetAllianceId() { return m_aid; }
  // A flag of the scripts that requests carry as "in_check".
  static void SetAd(bool hasAd) { m_has_ad = hasAd; }
  // What SetAd has set.
  static bool HasAd() { return m_has_ad; }
  // With 0 the last player on this device counts again.
  static void SetUserId(int32_t user) { m_uid = user; }
  // Before a user is set: the last one on this device.
  static int32_t GetUserId();
  // The number that the server has given that player, for all who tell it to somebody outside. Scripts and stored files
  // have the numbers above 2,147,483,647 as negative ones. Only 0 is nobody.
  static int64_t NumberOnServer(int64_t user) { return user < 0 ? static_cast<uint32_t>(user) : user; }
  // Until the login is over, development builds may substitute another player's id.
  static int32_t PlayerBehind(int32_t user, bool isLoginOver);

  static inline std::string ip;         // the player's IP address as the server sees it
  static inline std::string placement;  // the advertisement that brought the player, as the scripts have said it
  // Whether MVUtil.InitSdk has allowed this ad service; true before its first call.
  static inline bool can_init_audience_network = true;
  // Whether MVUtil.InitSdk has allowed this ad service; true before its first call.
  static inline bool can_init_google_ad = true;
  static inline int64_t LoginTime = 0;  // the server's, in milliseconds
  // For scripts only.
  static inline int64_t RaidId = 0;
  // For scripts only.
  static inline std::optional<std::string> ChatScene;
  // What the scripts want every request to tell the server besides; JSON. It is sent again only when it has changed.
  static inline std::optional<std::string> ExtraInfo;
  // The address of the server that the older connection has tried last, or nil.
  static inline std::optional<std::string> SoctetIp;

  static void Describe(Engine::TypeInfo<UtilUserData>& type);

 private:
  static inline int32_t m_current_server = -1;
  static inline int32_t m_current_kindom = -1;
  static inline int32_t m_cur_scene = 0;
  static inline int32_t m_aid = 0;
  static inline int32_t m_uid = 0;
  static inline bool m_has_ad = false;
};
