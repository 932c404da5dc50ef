#pragma once

#include <string>

#include "services/purchases/IapTransaction.h"
#include "services/purchases/RecordFile.h"

namespace Services {

// The three tables in which the details of purchases wait for the server. A part of IapManager.
//
//   purchases, by product        those that the store was asked for, or that are being sent to the server
//   last failed, by product      those that ended without a token; the store may still deliver them
//   awaiting confirm, by token   those that are paid
//
// Every change is saved at once. Details leave a file only when the server has settled their token or another file has
// them: while a move to the last-failed table is unwritten, the other two files stay as they are.
class PurchaseRecords {
 public:
  static std::string LocalDataPath();
  static std::string LastFailedDataPath();
  static std::string AwaitingConfirmDataPath();

  // A table whose changes cannot be written stays as it is: it knows more than its file.
  static void LoadIapPurchaseRecords();
  static void LoadLastFailedIapPurchaseRecords();
  static void LoadAwaitConfirmIapPurchaseRecords();
  // Whether the file now holds the table.
  static bool SaveIapPurchaseInfoDict();
  static bool SaveLastFailedIapPurchaseInfoDict();
  static bool SaveAwaitingConfirmIapPurchaseInfoDict();
  static void SaveUnwritten();

  static JSONObject GetRecordedPurchaseInfoJson();
  static JSONObject GetLastFailedRecordedPurchaseInfoJson();
  static JSONObject GetAwaitingConfirmRecordedPurchaseInfoJson();

  static const RecordFile::Records& Purchases();
  static const RecordFile::Records& LastFailed();
  static const RecordFile::Records& AwaitingConfirm();
  static const IapPurchaseInfo* FindByToken(const std::string& token);  // in any table; or null
  static bool IsIapTransactionInvalid(const std::string& transactionId, const std::string& receipt);

  static bool SaveIapPurchaseInfo(const IapPurchaseInfo& record);
  static void AddLastFailedIapPurchaseInfo(const IapPurchaseInfo& record, bool save);
  // Gives a new token an entry, with the best details that the other tables have.
  static void CheckAndAddAwaitingConfirmIapPurchaseInfo(const IapTransaction& transaction);
  static void DeleteIapPurchaseRecord(const std::string& productId);
  static void DeleteLastFailedIapPurchaseRecord(const std::string& productId);
  static void DeleteAwaitingConfirmIapPurchaseRecord(const std::string& transactionId);

  // Notes the token of an awaiting entry in the purchase table, unless another purchase has the product's place there.
  static void NotePaid(const IapPurchaseInfo& paid);
  static void MovePurchasesToLastFailed();
  static void DeleteInvalidAwaitingRecords();
  // The server has settled the record's token. The records of other purchases of the product stay.
  static void DeleteSettled(const IapPurchaseInfo& record, bool isCreditedNow);
  // The server wants the token later: its details wait in the last-failed table for the store's next delivery.
  static void PutOff(const IapPurchaseInfo& record);
  static void ClearRecords();
};

}  // namespace Services
