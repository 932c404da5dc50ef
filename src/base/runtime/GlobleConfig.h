#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

// The folder of this platform in the paths of the fight's resources.
class ExportDefine {
 public:
  static inline std::string m_prefix = "pc";
  static void SetPreFix(std::string str) { m_prefix = std::move(str); }
};

enum class eLogicState { Login, Main, Battle };
enum class eGameState { First, Update, Game };
enum class eDownLoadType { None, WWW, StreamingAssetsPath, PersistentDataPath };

// Where the fight finds its servers and its resources, and how far it has come. The frame server's address is for
// scripts, which hand it to BattleNetRunTime.Conn: the program itself doesn't read it.
class GlobleConfig {
 public:
  static inline std::string s_frameServerIP = "127.0.0.1";
  static inline int32_t s_frameServerPort = 6001;
  static inline eLogicState m_logicState = eLogicState::Login;
  static inline eGameState m_gameState = eGameState::Update;
  static inline eDownLoadType m_downLoadType = eDownLoadType::StreamingAssetsPath;
  static inline std::string s_fileServerIP;
  static inline std::string s_fileServerPort;

  // Put together at the first call; later changes of the settings don't reach it.
  static const std::string& GetFileServerPath();
  static std::string GetStreamingPath();
  static std::string GetPersistentPath();
  static std::string GetPersistentPath_File();  // without the scheme

  static void Describe(Engine::TypeInfo<GlobleConfig>& type);
};

}  // namespace MavoGame
