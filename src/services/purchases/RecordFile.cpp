/*
 * Keeps a table of purchase records in step with an encrypted JSON file. Load empties the table,
 * decrypts and parses the text, then takes the records one by one, so a damaged one costs only
 * itself; after damage the old file is set aside and the good records are saved at once. Save goes
 * the other way and catches its own exceptions: a failure is logged and stays visible in
 * isUnwritten, so that a later Save can make up for it. The table's kind picks the file name and
 * the texts of the reports.
 */
#include "services/purchases/RecordFile.h"

#include "core/cipher/CryptCompress.h"
#include "core/device/DevicePaths.h"
#include "core/files/GuardedFiles.h"
#include "core/settings/Const.h"
#include "engine/values/Error.h"
#include "services/CaughtException.h"
#include "services/purchases/PurchaseRecords.h"
#include "services/purchases/Track.h"
#include "telemetry/Log4NetManager.h"

namespace Services {
namespace {

// How a failed load or save is told.
struct FailureTexts {
  const char* operation;      // the name of the report
  const char* line;           // before the exception's stack
  const char* unknownLine;    // for an exception without a stack,
  const char* unknownReport;  // like this
  bool reportsOnlyStack;
};

// Tells a failure twice, as a log line and as an SDK report. unknownEnd, which is the path on a
// load, is added only for an exception without a stack.
void ReportFileFailure(const FailureTexts& texts, const std::exception& error, const std::string& unknownEnd = "") {
  const CaughtException caught(error);
  if (caught.stack.empty()) {
    Track(kToBothLogs, texts.unknownLine + unknownEnd);
    Log4NetManager::LogSDKException("IAP", texts.operation, texts.unknownReport + unknownEnd);
  } else {
    Track(kToBothLogs, texts.line + caught.stack);
    Log4NetManager::LogSDKException("IAP", texts.operation, texts.reportsOnlyStack ? caught.stack : caught.Text());
  }
}

// Goes into the logs in place of a table's content.
std::string CountOfRecords(int32_t count) {
  return std::to_string(count) + " records";
}

}  // namespace

struct RecordFile::Texts {
  const char* fileName;
  FailureTexts load, save;
  const char* badRecord;
};

// Those who search the logs know these texts with their misspellings.
const RecordFile::Texts& RecordFile::GetTexts() const {
  // The index is the value of Kind, so the rows must stand in the order of that enum. With two
  // rows swapped, a table would read and overwrite the file of another.
  static constexpr Texts kTexts[] = {
      {Const::IAP_PURCHASE_RECORD_FILE,
       {"LoadIapPurchaseRecords", "[IAP_TRACK] Error loading file in LoadIapPurchaseRecords, StackTrace: ",
        "[IAP_TRACK] Unknow Exception loading file in LoadIapPurchaseRecords, file: ",
        "Unknow Exception loading file in LoadIapPurchaseRecords, file:", false},
       {"SavePurchaseInfo", "[IAP_TRACK] Save purchase records fail in SaveIapPurchaseInfoDict, StackTrace: ",
        "[IAP_TRACK] Unknow Exception in SaveIapPurchaseInfoDict!", "Unknown Exception in SaveIapPurchaseInfoDict!",
        false},
       "Deserilize json fail, json: "},
      {Const::LAST_FAILED_IAP_PURCHASE_RECORD_FILE,
       {"LoadLastFailedIapPurchaseRecords",
        "[IAP_TRACK] Error loading file in LoadLastFailedIapPurchaseRecords, StackTrace: ",
        "[IAP_TRACK] Unknow Exception loading file in LoadLastFailedIapPurchaseRecords, file: ",
        "Unknow Exception loading file in LoadLastFailedIapPurchaseRecords, file: ", false},
       {"SaveLastFailedIapPurchaseInfoDict",
        "[IAP_TRACK] Save last failed purchase records fail in SaveLastFailedIapPurchaseInfoDict, StackTrace: ",
        "[IAP_TRACK] Unknow Exception in SaveLastFailedIapPurchaseInfoDict!",
        "Unknown Exception in SaveLastFailedIapPurchaseInfoDict", true},
       "Deserilize last failed json fail, json: "},
      {Const::AWAITING_CONFIRM_IAP_PURCHASE_RECORD_FILE,
       {"LoadAwaitConfirmIapPurchaseRecords",
        "[IAP_TRACK] Error loading file in LoadAwaitConfirmIapPurchaseRecords, StackTrace: ",
        "[IAP_TRACK] Unknow Exception loading file in LoadAwaitConfirmIapPurchaseRecords, file: ",
        "Unknow Exception loading file in LoadAwaitConfirmIapPurchaseRecords, file: ", true},
       {"SaveAwaitingConfirmIapPurchaseInfoDict",
        "[IAP_TRACK] Save purchase records fail in SaveAwaitingConfirmIapPurchaseInfoDict, StackTrace: ",
        "[IAP_TRACK] Unknow Exception in SaveAwaitingConfirmIapPurchaseInfoDict!",
        "Unknow Exception in SaveAwaitingConfirmIapPurchaseInfoDict", true},
       "Deserilize json fail in LoadAwaitConfirmIapPurchaseRecords, json: "},
  };
  return kTexts[static_cast<int>(m_kind)];
}

std::string RecordFile::Path() const {
  return GetPersistentDataPath() + GetTexts().fileName;
}

JSONObject RecordFile::ToJson() const {
  const JSONObject json(JSONObject::Type::OBJECT);
  for (const auto& [key, record] : records) {
    // An awaiting entry that fails this check stays in memory but never reaches the file, so a
    // restart forgets it. The other two tables write all their records, since theirs may well be
    // unpaid.
    const bool isUnpaid = m_kind == Kind::AwaitingConfirm &&
                          PurchaseRecords::IsIapTransactionInvalid(record.m_transaction_id, record.m_receipt);
    if (!isUnpaid) json.AddField(key, record.ToJSON());
  }
  return json;
}

void RecordFile::Load() {
  // TakeRecords compares counts at its end, which works only if the table starts empty.
  records.Clear();
  isUnwritten = false;
  std::optional<std::string> text = "";  // of a file that can't be read, which must not be taken for a missing one
  GuardedFiles::FileAction([&] { text = Engine::KeptFiles::Read(Path()); });
  // The table stays empty and the file stays as it is. Going on would set it aside and save an
  // empty table in its place.
  if (!text) return;
  const JSONObject json = ReadJson(*text);
  if (!JSONObject::IsObject(json) || !TakeRecords(json)) {
    // Support may still get a purchase out of it.
    GuardedFiles::FileAction([&] { Engine::KeptFiles::SetAside(Path()); });
    // Has to follow SetAside: it writes to the same path and would replace the damaged file. If it
    // fails, isUnwritten stays true.
    Save();
  }
  if (m_kind == Kind::AwaitingConfirm && !records.IsEmpty()) {
    Track(kToConsole, "[IAP_TRACK] LoadAwaitConfirmIapPurchaseRecords, json: " + CountOfRecords(records.Count()));
  }
}

// Gives null when decrypting or parsing throws; Load's IsObject check then takes the whole file
// for damaged.
JSONObject RecordFile::ReadJson(const std::string& text) const {
  try {
    return JSONObject(CryptCompress::DecryptString(text));
  } catch (const std::exception& error) {
    ReportFileFailure(GetTexts().load, error, Path());
    return nullptr;
  }
}

// False when one of them is damaged.
bool RecordFile::TakeRecords(const JSONObject& json) {
  for (const std::string& key : json.keys()) {
    try {
      records.Set(key, IapPurchaseInfo(json.GetField(key)));
    } catch (const Engine::FormatError&) {
      // The hidden token stands where the text of the record would be.
      const std::string text = std::string(GetTexts().badRecord) + kHiddenToken;
      Track(kToBothLogs, "[IAP_TRACK] " + text);
      Log4NetManager::LogSDKException("IAP", GetTexts().load.operation, text);
    }
  }
  // A record that threw was not added. With three keys and one bad record the counts are 2 and 3,
  // and Load sets the file aside.
  return records.Count() == json.keys_count();
}

bool RecordFile::Save() {
  // Set before the attempt and cleared only after the file is written, so an exception at any step
  // between leaves it true.
  isUnwritten = true;
  try {
    const JSONObject json = ToJson();
    if (m_kind == Kind::AwaitingConfirm) {
      Track(kToConsole,
            "[IAP_TRACK] Save awaiting confirm purchase record, json: " + CountOfRecords(json.keys_count()));
    }
    const std::string text = CryptCompress::EncryptString(json.print());
    if (GuardedFiles::SaveFile(Path(), text, Engine::FileReaders::OwnerOnly) != 0) {
      // Turns the error code into an exception, so that a failed write is reported in the same way
      // as a failure of the cipher.
      throw Engine::InputOutputError(Path() + " cannot be written.");
    }
    isUnwritten = false;
  } catch (const std::exception& error) {
    ReportFileFailure(GetTexts().save, error);
  }
  return !isUnwritten;
}

}  // namespace Services
