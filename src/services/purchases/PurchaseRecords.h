#pragma once

#include <string>

#include "services/purchases/IapTransaction.h"
#include "services/purchases/RecordFile.h"

namespace Services {

// The three tables in which the details of purchases wait for the server. A part of IapManager.
//
//   purchases, by product        those that the store was asked for, or that are being sent to the server
//   last failed, by product      those that ended without a token, or whose payment is pending, and what the last run
//                                left in the first table; the store may still deliver them, in any order. A second one
//                                of a product stands under "300gems14#2"
//   awaiting confirm, by token   those that are paid
//
// A new token belongs to the details with its mark, in whichever table they stand, whoever plays, and whatever the
// store has said of them before. A token whose mark nobody has, such as one of another device, gets what its product
// gives by itself. Orders of older programs and redeemed codes have no mark: their tokens take only details without
// one.
//
// Details stay until the server has settled their token. If none comes they stay for 30 days, and of those that the
// store has refused, which it may have sold all the same, only the last 20.
//
// Every change is saved at once. Details leave a file only when the server has settled their token or another file has
// them: while a change of the last-failed table is unwritten, the other two files stay as they are.
class PurchaseRecords {
 public:
  // The file of the purchases that the store was asked for.
  static std::string LocalDataPath();
  // The file of the purchases that ended without a credit.
  static std::string LastFailedDataPath();
  // The file of the purchases that are paid and wait for the server.
  static std::string AwaitingConfirmDataPath();

  // Reads the purchases that the store was asked for. The program calls it.
  static void LoadIapPurchaseRecords();
  // Reads the purchases that ended without a credit. The program calls it.
  static void LoadLastFailedIapPurchaseRecords();
  // Reads the purchases that are paid. The program calls it.
  static void LoadAwaitConfirmIapPurchaseRecords();
  // Writes the purchases that the store was asked for, and returns whether that worked.
  static bool SaveIapPurchaseInfoDict();
  // Writes the purchases that ended without a credit, and returns whether that worked.
  static bool SaveLastFailedIapPurchaseInfoDict();
  // Writes the purchases that are paid, and returns whether that worked.
  static bool SaveAwaitingConfirmIapPurchaseInfoDict();
  static void SaveUnwritten();

  // The purchases that the store was asked for, as a document.
  static JSONObject GetRecordedPurchaseInfoJson();
  // The purchases that ended without a credit, as a document.
  static JSONObject GetLastFailedRecordedPurchaseInfoJson();
  // The purchases that are paid and wait for the server, as a document.
  static JSONObject GetAwaitingConfirmRecordedPurchaseInfoJson();

  static const RecordFile::Records& Purchases();
  static const RecordFile::Records& LastFailed();
  static const RecordFile::Records& AwaitingConfirm();
  static const IapPurchaseInfo* FindByToken(const std::string& token);  // in any table; or null
  // Whether a purchase lacks what the store gives for a payment.
  static bool IsIapTransactionInvalid(const std::string& transactionId, const std::string& receipt);

  // Notes a purchase before the store is asked, and returns whether that is on the disk.
  static bool SaveIapPurchaseInfo(const IapPurchaseInfo& record);
  // Notes that a purchase has ended without a credit.
  static void AddLastFailedIapPurchaseInfo(const IapPurchaseInfo& record, bool save);
  // Gives a new token an entry, with the details of its purchase.
  static void CheckAndAddAwaitingConfirmIapPurchaseInfo(const IapTransaction& transaction);
  // Forgets the purchase of a product that the store was asked for.
  static void DeleteIapPurchaseRecord(const std::string& productId);
  // Forgets the purchase of a product that ended without a credit.
  static void DeleteLastFailedIapPurchaseRecord(const std::string& productId);
  // Forgets a paid purchase. Only the server's answer should lead to that.
  static void DeleteAwaitingConfirmIapPurchaseRecord(const std::string& transactionId);

  // Notes the token of an awaiting entry in the purchase table, unless another purchase has the product's place there.
  static void NotePaid(const IapPurchaseInfo& paid);
  static void MovePurchasesToLastFailed();
  static void DeleteInvalidAwaitingRecords();
  static void DeleteExpired();
  // The server has settled the record's token. The records of other purchases of the product stay.
  static void DeleteSettled(const IapPurchaseInfo& record);
  // The server wants the token later: its details wait in the last-failed table for the store's next delivery.
  static void PutOff(const IapPurchaseInfo& record);
  static void ClearRecords();
};

}  // namespace Services
