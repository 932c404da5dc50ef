#pragma once

#include <cstdint>
#include <string>

#include "core/json/JSONObject.h"
#include "engine/device/SystemLanguage.h"

// Languages, and the texts that are needed before any content was loaded.
class LoginModel {
 public:
  static inline bool IsFinishedLogin = false;  // the scripts have logged in

  // "german", the name of the language that is set, whatever the index.
  static std::string GetCurLanguageString(int32_t index = -1);
  // The file with the texts in the player's language.
  static std::string GetCurDocName();
  // The file with further texts in the player's language.
  static std::string GetCurSubDocName();
  // The game's id for a language of the device; 0, which is English, for those that it doesn't know, such as Russian.
  static int32_t GetLangId(Engine::SystemLanguage language);

  // The texts of the login, in all languages.
  static JSONObject GetLoginAccountJson();
  // The texts of errors, in all languages.
  static JSONObject GetAccountErrJson();
  static std::string GetLoginAccountLabel(int32_t id);  // "" when there is none
  static std::string GetAccountErrLabel(int32_t id);    // that of a network error when there is none

  // The scripts have kept no mails in the folder "MailCache" yet.
  static bool IsNewInstallAccount();

  static void Describe(Engine::TypeInfo<LoginModel>& type);
};

// "english" for every number that has no language of its own.
std::string GetCurLanguageString(int32_t id);
