#pragma once

#include <string>

#include "core/json/JSONObject.h"
#include "engine/values/Dictionary.h"
#include "services/purchases/IapPurchaseInfo.h"

namespace Services {

// A table of purchase records and its file: one line, the table's JSON in the text cipher. The file is replaced as a
// whole, so a kill or a full disk leaves the old content. No log line shows what it holds.
class RecordFile {
 public:
  enum class Kind { Purchases, LastFailed, AwaitingConfirm };
  using Records = Engine::Dictionary<std::string, IapPurchaseInfo>;

  explicit RecordFile(Kind kind) : m_kind(kind) {}

  std::string Path() const;
  JSONObject ToJson() const;  // what the file is to hold

  // A file that is damaged in whole or in part gets ".damaged" behind its name, and its good records are saved anew.
  void Load();
  bool Save();

  Records records;
  bool isUnwritten = false;  // the table has changes that the file lacks

 private:
  struct Texts;
  const Texts& GetTexts() const;
  JSONObject ReadJson(const std::string& text) const;
  bool TakeRecords(const JSONObject& json);

  Kind m_kind;
};

}  // namespace Services
