/*
 * Keeps what is known of the player's purchases in three tables, each with a file of its own: the
 * one begun for a product, those put aside as last failed, and those paid and awaiting
 * confirmation. CheckAndAddAwaitingConfirmIapPurchaseInfo ties a payment to the details noted
 * earlier, and DeleteSettled or PutOff later takes the purchase out of the open tables. Changes
 * are made in memory first and then saved. Whenever the last-failed table has changed, its file is
 * written before the other two, so that a purchase which moves between tables is not missing from
 * the disk if the program ends midway.
 */
#include "services/purchases/PurchaseRecords.h"

#include <algorithm>
#include <functional>

#include "core/clocks/TimerManager.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"
#include "services/purchases/Track.h"

namespace Services {
namespace {

// The tables in memory and the state of their files, shared by the functions below. A save that
// didn't succeed is made up for by SaveUnwritten.
struct RecordFiles {
  // Keyed by product id, so a product has one record here at most.
  RecordFile purchases{RecordFile::Kind::Purchases};
  // Keyed by product id too, with "#2", "#3" and so on for further purchases of the same product;
  // SetLastFailed gives out the keys.
  RecordFile lastFailed{RecordFile::Kind::LastFailed};
  // Keyed by the store's token, so one product can have several entries.
  RecordFile awaiting{RecordFile::Kind::AwaitingConfirm};
  bool hasUnwrittenMove = false;  // the last-failed file has to be written before the others
};

RecordFiles& TheRecordFiles() {
  return Engine::FreshState<RecordFiles>();
}

// The file is marked before the last-failed file is tried: if that one can't be written, this one
// is held back with its mark still set, and SaveUnwritten tries it again. Writing it regardless
// could remove a purchase from its old file before the new file has it.
bool SaveAfterMoves(RecordFile& file) {
  file.isUnwritten = true;
  if (TheRecordFiles().hasUnwrittenMove && !PurchaseRecords::SaveLastFailedIapPurchaseInfoDict()) return false;
  return file.Save();
}

// Tries to write pending changes first. If the file is still unwritten after that, the table in
// memory is the newer one, and loading would throw its changes away.
void LoadUnlessNewer(RecordFile& file) {
  PurchaseRecords::SaveUnwritten();
  if (!file.isUnwritten) file.Load();
}

void TrackDeletion(const std::string& productId) {
  Track(kToBothLogs, "[IAP_TRACK] Delete purchase record, product_id: " + productId);
}

// The first in any table, or null.
const IapPurchaseInfo* FindRecord(const std::function<bool(const IapPurchaseInfo&)>& fits) {
  // The order decides which record wins when several fit: a paid one before one just begun, and
  // that before a failed one. The result points into a table, so copy it before changing that
  // table.
  for (const RecordFile::Records* table :
       {&PurchaseRecords::AwaitingConfirm(), &PurchaseRecords::Purchases(), &PurchaseRecords::LastFailed()}) {
    for (const auto& [key, record] : *table) {
      if (fits(record)) return &record;
    }
  }
  return nullptr;
}

// ---- Whose payment it is ----

// A payment in cash or by a bank's app clears days later. This long the details wait for it.
bool IsExpired(const IapPurchaseInfo& record) {
  constexpr int64_t kPaymentSeconds = 30 * 24 * 60 * 60;
  constexpr int64_t kOldestServerTime = 1'000'000'000;  // a time below it counts from the start, before the login
  // m_begin_time is in milliseconds and m_time in seconds; the second is used only when the first
  // is 0. A purchase begun at 1,700,000,000 expires once the game time is past 1,702,592,000. One
  // with a token doesn't expire, however old it is.
  const int64_t begun = record.m_begin_time != 0 ? record.m_begin_time / 1000 : record.m_time;
  return record.m_transaction_id.empty() && begun >= kOldestServerTime &&
         begun + kPaymentSeconds < TimerManager::GameTime();
}

// The details of the purchase that the store has sold under a token, or null.
const IapPurchaseInfo* FindDetails(const IapTransaction& transaction) {
  const std::string &productId = transaction.m_product_id, &mark = transaction.m_payload;
  if (const IapPurchaseInfo* known = PurchaseRecords::FindByToken(transaction.m_transaction_id)) return known;

  // With a mark, only the mark counts, so another order of the same product is not taken by
  // mistake. Without one, the record must have neither mark nor token, as either would tie it to a
  // different purchase.
  const auto isOfOrder = [&](const IapPurchaseInfo& record) {
    if (!mark.empty()) return Engine::EqualsIgnoringCase(record.m_mark, mark);
    return record.m_mark.empty() && record.m_transaction_id.empty() && record.m_product_id == productId;
  };
  const IapPurchaseInfo* found = FindRecord(isOfOrder);
  // The usual case, the purchase begun for this product, returns without logging. The comparison
  // is by address: it asks whether the match is that very entry of the purchase table.
  if (found && found == PurchaseRecords::Purchases().Find(productId)) return found;

  const std::string tag = "[IAP_TRACK][CheckAndAddAwaitingConfirmIapPurchaseInfo] ";
  Track(kToBothLogs, tag + "Found purchased product, but no local record, product_id: " + productId);
  Track(kToBothLogs, tag + "Try last failed record");
  Track(kToBothLogs, found ? tag + "Found purchased product in last failed record, product_id: " + productId
                           : tag + " Did not find product, Last failed iap count: " +
                                 std::to_string(PurchaseRecords::LastFailed().Count()));
  return found;
}

// ---- The last-failed table ----

// Several purchases of a product may wait for their tokens. The first one stands under the product's id, where an older
// program looks: it is the one that came last, unless that was refused or has a token.
void SetLastFailed(std::vector<IapPurchaseInfo> records) {
  // False sorts before true, so the order is: no token and not refused, no token but refused, with
  // token. The sort is stable, so within each group the caller's order holds. Three records of
  // "gems" given as with token, refused, neither end up as "gems#3", "gems#2" and "gems".
  std::ranges::stable_sort(records, {}, [](const IapPurchaseInfo& record) {
    return std::pair(!record.m_transaction_id.empty(), record.m_was_refused);
  });
  RecordFiles& files = TheRecordFiles();
  files.lastFailed.records.Clear();
  Engine::Dictionary<std::string, int32_t> counts;
  for (IapPurchaseInfo& record : records) {
    const int32_t number = ++counts[record.m_product_id];
    // The key is built in a statement of its own because the next one moves the record, product id
    // included.
    std::string key = record.m_product_id + (number > 1 ? "#" + std::to_string(number) : "");
    files.lastFailed.records.Add(std::move(key), std::move(record));
  }
  // Only marks the change. The caller saves, or a later save of another table writes this file
  // first.
  files.lastFailed.isUnwritten = files.hasUnwrittenMove = true;
}

// Works on a copy of the table, so `isOver` may look at a record inside the table: it is last
// called before SetLastFailed clears it. The records that stay get new keys, so "gems#2" becomes
// "gems" when the first one goes. If nothing is over, nothing is written.
void DeleteLastFailed(const std::function<bool(const IapPurchaseInfo&)>& isOver) {
  std::vector<IapPurchaseInfo> records = PurchaseRecords::LastFailed().Values();
  const auto firstOver = std::ranges::stable_partition(records, std::not_fn(isOver)).begin();
  if (firstOver == records.end()) return;
  for (auto over = firstOver; over != records.end(); ++over) TrackDeletion(over->m_product_id);
  records.erase(firstOver, records.end());
  SetLastFailed(std::move(records));
  PurchaseRecords::SaveLastFailedIapPurchaseInfoDict();
}

// Only logs. It looks under the plain product id, which is enough to see whether the product has a
// failed record, as the first one has no number.
void TrackMissingPurchaseRecord(const std::string& productId) {
  const std::string tag = "[IAP_TRACK][OnIapPurchaseAwaitingConfirm] ";
  Track(kToBothLogs, tag + "Found purchased product, but no local record, product_id: " + productId);
  Track(kToBothLogs, tag + "Try last failed record");
  const RecordFile::Records& failed = PurchaseRecords::LastFailed();
  Track(kToBothLogs,
        failed.Contains(productId)
            ? tag + "Found purchased product in last failed record, product_id: " + productId
            : "[IAP_TRACK] Did not find product, Last failed iap count: " + std::to_string(failed.Count()));
}

// Takes the purchase out of the purchase table and the awaiting table.
void DeleteOpenRecords(const IapPurchaseInfo& record) {
  // The player may have begun another purchase of the same product since, and it would stand under
  // the same key. It must stay, hence the comparison.
  const IapPurchaseInfo* begun = PurchaseRecords::Purchases().Find(record.m_product_id);
  if (begun && begun->IsSamePurchase(record)) {
    PurchaseRecords::DeleteIapPurchaseRecord(record.m_product_id);
  }
  PurchaseRecords::DeleteAwaitingConfirmIapPurchaseRecord(record.m_transaction_id);
}

}  // namespace

// ---- Files ----

std::string PurchaseRecords::LocalDataPath() {
  return TheRecordFiles().purchases.Path();
}
std::string PurchaseRecords::LastFailedDataPath() {
  return TheRecordFiles().lastFailed.Path();
}
std::string PurchaseRecords::AwaitingConfirmDataPath() {
  return TheRecordFiles().awaiting.Path();
}

void PurchaseRecords::LoadIapPurchaseRecords() {
  LoadUnlessNewer(TheRecordFiles().purchases);
}
void PurchaseRecords::LoadLastFailedIapPurchaseRecords() {
  LoadUnlessNewer(TheRecordFiles().lastFailed);
}
void PurchaseRecords::LoadAwaitConfirmIapPurchaseRecords() {
  LoadUnlessNewer(TheRecordFiles().awaiting);
}

bool PurchaseRecords::SaveIapPurchaseInfoDict() {
  return SaveAfterMoves(TheRecordFiles().purchases);
}
bool PurchaseRecords::SaveLastFailedIapPurchaseInfoDict() {
  // After a failure the flag stays set and goes on holding back the other two files.
  if (!TheRecordFiles().lastFailed.Save()) return false;
  TheRecordFiles().hasUnwrittenMove = false;
  return true;
}
bool PurchaseRecords::SaveAwaitingConfirmIapPurchaseInfoDict() {
  return SaveAfterMoves(TheRecordFiles().awaiting);
}

void PurchaseRecords::SaveUnwritten() {
  const RecordFiles& files = TheRecordFiles();
  if (files.lastFailed.isUnwritten) SaveLastFailedIapPurchaseInfoDict();
  // The last-failed file still couldn't be written, so the others wait for the next call.
  if (files.hasUnwrittenMove) return;
  if (files.awaiting.isUnwritten) SaveAwaitingConfirmIapPurchaseInfoDict();
  if (files.purchases.isUnwritten) SaveIapPurchaseInfoDict();
}

JSONObject PurchaseRecords::GetRecordedPurchaseInfoJson() {
  return TheRecordFiles().purchases.ToJson();
}
JSONObject PurchaseRecords::GetLastFailedRecordedPurchaseInfoJson() {
  return TheRecordFiles().lastFailed.ToJson();
}
JSONObject PurchaseRecords::GetAwaitingConfirmRecordedPurchaseInfoJson() {
  return TheRecordFiles().awaiting.ToJson();
}

// ---- Questions ----

const RecordFile::Records& PurchaseRecords::Purchases() {
  return TheRecordFiles().purchases.records;
}
const RecordFile::Records& PurchaseRecords::LastFailed() {
  return TheRecordFiles().lastFailed.records;
}
const RecordFile::Records& PurchaseRecords::AwaitingConfirm() {
  return TheRecordFiles().awaiting.records;
}

const IapPurchaseInfo* PurchaseRecords::FindByToken(const std::string& token) {
  // Records not yet paid have an empty token, so an empty one would match any of them.
  if (token.empty()) return nullptr;
  return FindRecord([&](const IapPurchaseInfo& record) { return record.m_transaction_id == token; });
}

bool PurchaseRecords::IsIapTransactionInvalid(const std::string& transactionId, const std::string& receipt) {
  // The text "not exist" in place of a receipt counts as no receipt.
  return transactionId.empty() || receipt.empty() || receipt == "not exist";
}

// ---- Changes of one table ----

bool PurchaseRecords::SaveIapPurchaseInfo(const IapPurchaseInfo& record) {
  Track(kToBothLogs, "[IAP_TRACK] Save purchase info, product_id: " + record.m_product_id);
  // Replaces an earlier record of the product without putting it aside; MovePurchasesToLastFailed
  // does that, if called before.
  TheRecordFiles().purchases.records.Set(record.m_product_id, record);
  return SaveIapPurchaseInfoDict();
}

void PurchaseRecords::AddLastFailedIapPurchaseInfo(const IapPurchaseInfo& record, bool save) {
  constexpr int kMostRefused = 20;
  std::vector<IapPurchaseInfo> records = LastFailed().Values();
  std::erase_if(records, [&](const IapPurchaseInfo& other) { return other.IsSamePurchase(record); });
  // The newest goes to the front, after any older version of the same purchase is out.
  // SetLastFailed keeps this order within a group, so it gets the plain key there.
  records.insert(records.begin(), record);
  int refused = 0;
  // Counts from the front, so the refused ones furthest back go: with 20 present, a new refused
  // one is number 1 and the last becomes number 21. Expired ones go without being counted, and
  // those with a token are not limited. The new record can itself be dropped here if it has
  // expired.
  std::erase_if(records, [&](const IapPurchaseInfo& each) {
    const bool isRefused = each.m_was_refused && each.m_transaction_id.empty();
    return IsExpired(each) || (isRefused && ++refused > kMostRefused);
  });
  SetLastFailed(std::move(records));
  if (save) SaveLastFailedIapPurchaseInfoDict();
}

void PurchaseRecords::CheckAndAddAwaitingConfirmIapPurchaseInfo(const IapTransaction& transaction) {
  if (AwaitingConfirm().Contains(transaction.m_transaction_id)) return;
  const IapPurchaseInfo* details = FindDetails(transaction);
  // A payment without details still gets an entry, made from the product id and fixed values, so
  // that it can be followed up. Details are copied and the record they come from stays in its
  // table until DeleteSettled or PutOff.
  IapPurchaseInfo entry =
      details ? details->Copy() : IapPurchaseInfo(transaction.m_product_id, 0, 0, -1, -1, 0, 0, "", 0, "");
  entry.SetTransactionInfo(transaction);
  TheRecordFiles().awaiting.records.Add(transaction.m_transaction_id, std::move(entry));
  SaveAwaitingConfirmIapPurchaseInfoDict();
}

void PurchaseRecords::DeleteIapPurchaseRecord(const std::string& productId) {
  if (!TheRecordFiles().purchases.records.Remove(productId)) return;
  TrackDeletion(productId);
  SaveIapPurchaseInfoDict();
}

void PurchaseRecords::DeleteLastFailedIapPurchaseRecord(const std::string& productId) {
  // Finds the purchase under the plain key only; other purchases of the product stay and move up.
  const IapPurchaseInfo* record = LastFailed().Find(productId);
  if (record) DeleteLastFailed([record](const IapPurchaseInfo& other) { return other.IsSamePurchase(*record); });
}

void PurchaseRecords::DeleteAwaitingConfirmIapPurchaseRecord(const std::string& transactionId) {
  if (!TheRecordFiles().awaiting.records.Remove(transactionId)) return;
  Track(kToBothLogs,
        std::string("[IAP_TRACK] Delete awaiting confirm purchase record, transaction_id: ") + kHiddenToken);
  SaveAwaitingConfirmIapPurchaseInfoDict();
}

// ---- Steps of a purchase ----

void PurchaseRecords::NotePaid(const IapPurchaseInfo& paid) {
  const IapPurchaseInfo* present = Purchases().Find(paid.m_product_id);
  if (!present) {
    TrackMissingPurchaseRecord(paid.m_product_id);
  } else if (!present->IsSamePurchase(paid)) {
    // Another purchase of this product is in progress, and its record must not be overwritten by
    // the paid one.
    return;
  }
  TheRecordFiles().purchases.records.Set(paid.m_product_id, paid);
  SaveIapPurchaseInfoDict();
}

void PurchaseRecords::MovePurchasesToLastFailed() {
  if (Purchases().IsEmpty()) return;
  // Adds without saving, so that many records cost one write. If the last-failed file can't be
  // written then, the purchase file isn't either and still holds them.
  for (const auto& [productId, record] : Purchases()) AddLastFailedIapPurchaseInfo(record, false);
  TheRecordFiles().purchases.records.Clear();
  SaveIapPurchaseInfoDict();  // which writes the last-failed file first
}

void PurchaseRecords::DeleteInvalidAwaitingRecords() {
  RecordFile::Records& awaiting = TheRecordFiles().awaiting.records;
  const int32_t before = awaiting.Count();
  for (const std::string& token : awaiting.Keys()) {
    const IapPurchaseInfo& record = awaiting.At(token);
    if (!IsIapTransactionInvalid(token, record.m_receipt)) continue;
    // Logged before the removal, since `record` refers to the entry that goes.
    Track(kToOperationLog,
          std::string("[IAP_TRACK][OnIapRequireProductListSucc] transaction_id or receipt is null,transaction_id ") +
              kHiddenToken + ",product id:" + record.m_product_id + "receipt:" + kHiddenToken +
              ", project_id: " + std::to_string(record.m_project_id));
    awaiting.Remove(token);
  }
  if (awaiting.Count() < before) SaveAwaitingConfirmIapPurchaseInfoDict();
}

void PurchaseRecords::DeleteExpired() {
  DeleteLastFailed(&IsExpired);
}

// The record has to be the caller's own copy, not one inside the tables, because it is read again
// after entries have been deleted. The same goes for PutOff.
void PurchaseRecords::DeleteSettled(const IapPurchaseInfo& record) {
  // The awaiting entry goes last: while it is there, the next start finishes what a kill has cut short.
  DeleteLastFailed([&](const IapPurchaseInfo& other) { return other.IsSamePurchase(record); });
  DeleteOpenRecords(record);
}

void PurchaseRecords::PutOff(const IapPurchaseInfo& record) {
  // Saved under last failed before the open records go. If that write fails, the files of the
  // other tables keep their old content for now.
  AddLastFailedIapPurchaseInfo(record, true);
  DeleteOpenRecords(record);
}

void PurchaseRecords::ClearRecords() {
  RecordFiles& files = TheRecordFiles();
  // With all tables emptied there is no moved purchase left to protect, so the files are saved
  // directly and in any order.
  files.hasUnwrittenMove = false;
  for (RecordFile* file : {&files.purchases, &files.lastFailed, &files.awaiting}) {
    file->records.Clear();
    file->Save();
  }
}

}  // namespace Services
