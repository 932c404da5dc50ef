#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

class JSONObject;

enum class TEST_PACKAGE_TYPE : int32_t { Alpha, Beta };

// The switches, versions and addresses of this build, which everybody reads. `SetContent` fills in what a build
// configures; the loading sequence, the choice of a back end and the debug menu set others while the game runs. They
// survive a restart in place.
class Const {
 public:
  static inline bool IS_VERSION_NEW = true;
  static inline bool IS_RELEASE = true;
  static inline bool WITH_ENCRYPT = true;
  static inline bool LOG_CLOSE = false;
  static inline bool WRITE_PROTOCOL = false;
  static inline bool IS_ASSETS_RELEASE = true;
  static inline bool IS_EDITOR_ASSETS = true;
  static inline bool useEditorBundle = false;
  static inline bool IS_RES_VIEW = false;
  static inline bool IS_EDITOR_LUA = true;
  static inline bool SHOW_LUA_LOG = false;
  static inline bool THROW_CATCHED_EXCEPTION = true;
  static inline bool IS_LOCAL_ICON = false;
  static inline bool IS_LOCAL_DOC = false;
  static inline bool NEED_DAYNIGHT = false;
  static inline bool GAME_START = false;
  static inline bool IS_IN_GAME = false;  // the main scene is there
  static inline int32_t AStarPathWeightValue = 4;
  static inline bool AStarUseLineCheck = true;
  static inline bool IS_DOWNLOAD_FINISH = false;

  static inline std::string APP_ID;
  static inline std::string APP_STORE_ID;
  static inline float CLIENT_VERSION = 1.0f;
  static inline bool NET_SELECTION_OPEN = true;
  static inline int32_t GET_PARAM_LENGTH = 81960;
  static inline std::string META_VERSION = "1.0";
  static inline int32_t FrameRate = 30;
  static inline bool IsSetFrameRateManually = false;
  static inline int32_t RELOAD_INTERVAL = 7200;
  static constexpr int32_t REQUEST_TIME_OUT = 15;
  static inline bool INIT_REQUEST_OVER = false;  // the first request is done, so clicks are accepted

  static inline std::string s_server_url = "http://server.example:8888/server?";
  static inline std::string m_rank_url = "http://server.example:8888/rank?";
  static inline std::string s_static_url = "http://server.example:8888/static?";
  static inline std::string s_iap_url = "http://server.example:8888/iap?";
  static inline std::string s_chat_url = "http://server.example:8888/chat?";
  // The addresses without a value here are read from the installation's secrets by the first SetContent.
  static inline std::string s_translator_url;
  static inline std::string s_init_host;
  static inline std::string s_blog_url;
  static inline int32_t s_init_port = 27500;

  static constexpr const char* IAP_PURCHASE_RECORD_FILE = "iap_record.txt";
  static constexpr const char* LAST_FAILED_IAP_PURCHASE_RECORD_FILE = "last_failed_iap_record.txt";
  static constexpr const char* AWAITING_CONFIRM_IAP_PURCHASE_RECORD_FILE = "awaiting_confirm_iap_record.txt";
  static inline std::string IAP_SPECIAL_PRODUCT_ID = "registration1";
  static inline int32_t IAP_SPECIAL_RECHARGE_TYPE = 15;

  static inline int32_t MAIL_NUM_PER_PAGE = 20;
  static inline int32_t LAYER_BASIC = 0;
  static inline bool GAME_INIT_FINISH = false;
  static inline bool IS_IPAD = false;
  static inline bool EDITOR_BG_IAP = false;
  static inline bool ShowDocId = false;
  static inline bool ForceShowCmp = false;
  static inline int32_t LoadingTimes = 0;
  static inline bool ShowIconId = false;
  static inline bool SDK_DEBUG = false;
  static inline bool TrackCoroutine = false;
  static inline int32_t DEVICE_TYPE_DEBUG = -1;  // the device level that the debug menu forces; -1 is none
  static constexpr int32_t MAX_DEPTH = 10000;
  static constexpr const char* TagToDestroyed = "ToDestroyed";
  static inline bool PROFILE_REPORT = false;
  static inline std::string SUPPORT_EMAIL_ADDRESS;
  static inline bool IsLocalHostDebugModel = false;
  static inline std::string s_local_debug_host;
  static inline int32_t s_local_debug_port = 16023;
  static inline std::string S_BUGLY_APP_ID;
  static inline int64_t S_BUILD_VERSION_TIME = 0;
  static inline bool BetaHasRegist = true;
  static inline std::string PackType = "Alpha";
  static inline bool isBVersion = false;

  // Reads "Config/game_config" for the environment that the build names. What that lacks stays as it is.
  static void SetContent();
  // The member as a switch; without it the value stays.
  static void SetBoolValue(const JSONObject& json, bool& value, const std::string& f_name);
  static void InitFrameRate();  // by the device's level
  static void SetAppID();       // by the chosen back end
  static void SetPackType();
  static std::string BUGLY_APP_ID();    // this build's name in the crash reports
  static int64_t BUILD_VERSION_TIME();  // in Unix seconds, 8 hours ahead; 0 for a build that doesn't say
  static bool IsEnableABTest() { return IS_RELEASE; }
  static bool IsBVersion() { return false; }

  static void Describe(Engine::TypeInfo<Const>& type);
};
