#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

class JSONObject;

// The kinds of builds for testers.
enum class TEST_PACKAGE_TYPE : int32_t { Alpha, Beta };

// The switches, versions and addresses of this build, which everybody reads. `SetContent` fills in what a build
// configures; the loading sequence, the choice of a back end and the debug menu set others while the game runs. All
// survive a restart in place but those that the start sets again.
class Const {
 public:
  // Kept for scripts; the program doesn't read it.
  static inline bool IS_VERSION_NEW = true;
  // A build for players: no debug menu, and no details in error messages.
  static inline bool IS_RELEASE = true;
  // Kept for scripts; the program doesn't read it.
  static inline bool WITH_ENCRYPT = true;
  // Debuger logs nothing. Read at the start.
  static inline bool LOG_CLOSE = false;
  // Kept for scripts; the program doesn't read it.
  static inline bool WRITE_PROTOCOL = false;
  // Kept for scripts; the program doesn't read it.
  static inline bool IS_ASSETS_RELEASE = true;
  // Kept for scripts; the program doesn't read it.
  static inline bool IS_EDITOR_ASSETS = true;
  // Kept for scripts; the program doesn't read it.
  static inline bool useEditorBundle = false;
  // Kept for scripts; the program doesn't read it.
  static inline bool IS_RES_VIEW = false;
  // Kept for scripts; the program doesn't read it.
  static inline bool IS_EDITOR_LUA = true;
  // Kept for scripts; the program doesn't read it.
  static inline bool SHOW_LUA_LOG = false;
  // Errors in file work that the program survives are reported like crashes.
  static inline bool THROW_CATCHED_EXCEPTION = true;
  // IconCtrl takes icons from the built-in resources first, and only then from the downloaded packages.
  static inline bool IS_LOCAL_ICON = false;
  // Kept for scripts; the program doesn't read it.
  static inline bool IS_LOCAL_DOC = false;
  // Scenes with baked lighting follow the time of day. Otherwise they stay white.
  static inline bool NEED_DAYNIGHT = false;
  // Kept for scripts; the program doesn't read it.
  static inline bool GAME_START = false;
  static inline bool IS_IN_GAME = false;  // the main scene is there
  // How strongly the city's path search prefers cells near the target: higher is faster, and finds longer ways.
  static inline int32_t AStarPathWeightValue = 4;
  // SpatialAStar and SpatialAStar_old go straight where nothing is in the way. MavoGame::CBHAStar always does.
  static inline bool AStarUseLineCheck = true;
  // The content that the game needs at its start is there.
  static inline bool IS_DOWNLOAD_FINISH = false;

  // This product's number, which the servers know. It depends on the back end.
  static inline std::string APP_ID;
  // This product's number in the app store.
  static inline std::string APP_STORE_ID;
  // The version of the build without its last part: 1.2 for "1.2.3".
  static inline float CLIENT_VERSION = 1.0f;
  // The game server's address is chosen by a speed test of several ones.
  static inline bool NET_SELECTION_OPEN = true;
  // Kept for scripts; the program doesn't read it.
  static inline int32_t GET_PARAM_LENGTH = 81960;
  // The version of the content with which a new device begins.
  static inline std::string META_VERSION = "1.0";
  // Frames in a second. Change it with DeviceManager.ResetFrameRate.
  static inline int32_t FrameRate = 30;
  // The debug menu has fixed the frame rate.
  static inline bool IsSetFrameRateManually = false;
  // Kept for scripts; the program doesn't read it.
  static inline int32_t RELOAD_INTERVAL = 7200;
  // In seconds. Kept for scripts; the program doesn't read it.
  static constexpr int32_t REQUEST_TIME_OUT = 15;
  static inline bool INIT_REQUEST_OVER = false;  // the player is let in; clicks are recorded from now on

  // A request to this address goes to the service for its command, mostly that for the game's commands.
  static inline std::string s_server_url = "http://server.example:8888/server?";
  // A request to this address goes to the service for rankings.
  static inline std::string m_rank_url = "http://server.example:8888/rank?";
  // A request to this address goes to the service for logins.
  static inline std::string s_static_url = "http://server.example:8888/static?";
  // A request to this address also goes to the service for the game's commands.
  static inline std::string s_iap_url = "http://server.example:8888/iap?";
  // A request to this address goes to the chat service.
  static inline std::string s_chat_url = "http://server.example:8888/chat?";
  // The translation service. The first SetContent reads this address and the others without a value from the
  // installation's secrets.
  static inline std::string s_translator_url;
  // The game server to which the game connects when the speed test and the debug menu give no other.
  static inline std::string s_init_host;
  // The account service.
  static inline std::string s_blog_url;
  // The port of `s_init_host`.
  static inline int32_t s_init_port = 27500;

  // The file of the purchases that the store was asked for.
  static constexpr const char* IAP_PURCHASE_RECORD_FILE = "iap_record.txt";
  // The file of the purchases that ended without a credit.
  static constexpr const char* LAST_FAILED_IAP_PURCHASE_RECORD_FILE = "last_failed_iap_record.txt";
  // The file of the purchases that are paid and wait for the server.
  static constexpr const char* AWAITING_CONFIRM_IAP_PURCHASE_RECORD_FILE = "awaiting_confirm_iap_record.txt";
  // The free product for players who registered before the game came out.
  static inline std::string IAP_SPECIAL_PRODUCT_ID = "registration1";
  // The kind of recharge for that product.
  static inline int32_t IAP_SPECIAL_RECHARGE_TYPE = 15;

  // Each request asks the server for so many mails at a time. Read at the start and at each reload.
  static inline int32_t MAIL_NUM_PER_PAGE = 20;
  // Added to the depth of the windows for errors and for the privacy notice.
  static inline int32_t LAYER_BASIC = 0;
  // A build with a debug menu has started once; a reload then doesn't open the menu.
  static inline bool GAME_INIT_FINISH = false;
  // Upright screens that are nearly as wide as a tablet's count as one. Those held sideways always do.
  static inline bool IS_IPAD = false;
  // Kept for scripts; the program doesn't read it.
  static inline bool EDITOR_BG_IAP = false;
  // Set in the debug menu: NetSocketProtocol.SetDebugResponseReceiveCallback gets lines about the server's answers.
  static inline bool ShowDocId = false;
  // Set in the debug menu for this run: each loading opens the consent dialog, if the operators have switched it on.
  static inline bool ForceShowCmp = false;
  // How often the loading has begun since the program was started. Crash reports name it.
  static inline int32_t LoadingTimes = 0;
  // Set in the debug menu: a long press on an icon tells its name.
  static inline bool ShowIconId = false;
  // Set in the debug menu. Only scripts read it.
  static inline bool SDK_DEBUG = false;
  // Set in the debug menu. Only scripts read it.
  static inline bool TrackCoroutine = false;
  static inline int32_t DEVICE_TYPE_DEBUG = -1;  // the device level that the debug menu forces; -1 is none
  // Kept for scripts; the program doesn't read it.
  static constexpr int32_t MAX_DEPTH = 10000;
  // The tag of nodes that will be destroyed soon. MVUtil.IsTransNull is true for them.
  static constexpr const char* TagToDestroyed = "ToDestroyed";
  // Set in the debug menu: the End key, or a touch with three fingers, opens the memory panel.
  static inline bool PROFILE_REPORT = false;
  // Where players can write to.
  static inline std::string SUPPORT_EMAIL_ADDRESS;
  // Set in the debug menu: the game talks to the server of `s_local_debug_host`.
  static inline bool IsLocalHostDebugModel = false;
  // A developer's own server.
  static inline std::string s_local_debug_host;
  // The port of `s_local_debug_host`.
  static inline int32_t s_local_debug_port = 16023;
  // What BUGLY_APP_ID gives; empty before its first use.
  static inline std::string S_BUGLY_APP_ID;
  // What BUILD_VERSION_TIME gives; 0 before its first use.
  static inline int64_t S_BUILD_VERSION_TIME = 0;
  // Whether SetPackType makes a build for players "Beta" rather than "Alpha".
  static inline bool BetaHasRegist = true;
  // "Alpha" or "Beta", after SetPackType.
  static inline std::string PackType = "Alpha";
  // Kept for scripts; the program doesn't read it.
  static inline bool isBVersion = false;

  // Reads "Config/game_config" for the environment that the build names. What that lacks stays as it is.
  static void SetContent();
  // The member as a switch; without it the value stays. For scripts that is false, unless they pass one in its place.
  static void SetBoolValue(const JSONObject& json, bool& value, const std::string& f_name);
  static void InitFrameRate();  // notes the device level's rate in FrameRate, and doesn't apply it
  static void SetAppID();       // by the chosen back end
  static void SetPackType();
  static std::string BUGLY_APP_ID();    // this build's id for crash reports; only scripts read it
  static int64_t BUILD_VERSION_TIME();  // in Unix seconds, 8 hours ahead; 0 for a build that doesn't say
  // Whether the scripts may show different things to different players: only in builds for players.
  static bool IsEnableABTest() { return IS_RELEASE; }
  // Always false.
  static bool IsBVersion() { return false; }

  static void Describe(Engine::TypeInfo<Const>& type);
};
