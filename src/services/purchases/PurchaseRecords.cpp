#include "services/purchases/PurchaseRecords.h"

#include "engine/scene/FreshState.h"
#include "services/purchases/Track.h"

namespace Services {
namespace {

struct RecordFiles {
  RecordFile purchases{RecordFile::Kind::Purchases};
  RecordFile lastFailed{RecordFile::Kind::LastFailed};
  RecordFile awaiting{RecordFile::Kind::AwaitingConfirm};
  bool hasUnwrittenMove = false;  // the last-failed table has details that only one of the other files holds
};

RecordFiles& TheRecordFiles() {
  return Engine::FreshState<RecordFiles>();
}

bool SaveAfterMoves(RecordFile& file) {
  file.isUnwritten = true;
  if (TheRecordFiles().hasUnwrittenMove && !PurchaseRecords::SaveLastFailedIapPurchaseInfoDict()) return false;
  return file.Save();
}

void LoadUnlessNewer(RecordFile& file) {
  PurchaseRecords::SaveUnwritten();
  if (!file.isUnwritten) file.Load();
}

void TrackDeletion(const std::string& productId) {
  Track(kToBothLogs, "[IAP_TRACK] Delete purchase record, product_id: " + productId);
}

// The record that a new token most likely belongs to, or null.
const IapPurchaseInfo* FindDetails(const IapTransaction& transaction) {
  const std::string& productId = transaction.m_product_id;
  if (const IapPurchaseInfo* known = PurchaseRecords::FindByToken(transaction.m_transaction_id)) return known;
  if (const IapPurchaseInfo* begun = PurchaseRecords::Purchases().Find(productId)) return begun;

  const std::string tag = "[IAP_TRACK][CheckAndAddAwaitingConfirmIapPurchaseInfo] ";
  Track(kToBothLogs, tag + "Found purchased product, but no local record, product_id: " + productId);
  Track(kToBothLogs, tag + "Try last failed record");
  const IapPurchaseInfo* failed = PurchaseRecords::LastFailed().Find(productId);
  Track(kToBothLogs, failed ? tag + "Found purchased product in last failed record, product_id: " + productId
                            : tag + " Did not find product, Last failed iap count: " +
                                  std::to_string(PurchaseRecords::LastFailed().Count()));
  return failed;
}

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

// Takes the token out of the purchase table and the awaiting table.
void DeleteOpenRecords(const IapPurchaseInfo& record) {
  const IapPurchaseInfo* begun = PurchaseRecords::Purchases().Find(record.m_product_id);
  if (begun && begun->m_transaction_id == record.m_transaction_id) {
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
  if (token.empty()) return nullptr;
  for (const RecordFile::Records* table : {&AwaitingConfirm(), &Purchases(), &LastFailed()}) {
    for (const auto& [key, record] : *table) {
      if (record.m_transaction_id == token) return &record;
    }
  }
  return nullptr;
}

bool PurchaseRecords::IsIapTransactionInvalid(const std::string& transactionId, const std::string& receipt) {
  return transactionId.empty() || receipt.empty() || receipt == "not exist";
}

// ---- Changes of one table ----

bool PurchaseRecords::SaveIapPurchaseInfo(const IapPurchaseInfo& record) {
  Track(kToBothLogs, "[IAP_TRACK] Save purchase info, product_id: " + record.m_product_id);
  // A settled token that a file still holds could be taken for this purchase after a kill.
  SaveUnwritten();
  TheRecordFiles().purchases.records.Set(record.m_product_id, record);
  return SaveIapPurchaseInfoDict();
}

void PurchaseRecords::AddLastFailedIapPurchaseInfo(const IapPurchaseInfo& record, bool save) {
  RecordFiles& files = TheRecordFiles();
  RecordFile::Records& failed = files.lastFailed.records;
  // A paid purchase makes room for a newer one of its product, and from then on stands under its token.
  const std::string& key = failed.Contains(record.m_transaction_id) ? record.m_transaction_id : record.m_product_id;
  const IapPurchaseInfo* older = failed.Find(key);
  if (older && !older->m_transaction_id.empty() && older->m_transaction_id != record.m_transaction_id) {
    const IapPurchaseInfo displaced = *older;
    failed.Set(displaced.m_transaction_id, displaced);
  }
  failed.Set(key, record);
  files.lastFailed.isUnwritten = files.hasUnwrittenMove = true;
  if (save) SaveLastFailedIapPurchaseInfoDict();
}

void PurchaseRecords::CheckAndAddAwaitingConfirmIapPurchaseInfo(const IapTransaction& transaction) {
  if (AwaitingConfirm().Contains(transaction.m_transaction_id)) return;
  const IapPurchaseInfo* details = FindDetails(transaction);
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
  if (!TheRecordFiles().lastFailed.records.Remove(productId)) return;
  TrackDeletion(productId);
  SaveLastFailedIapPurchaseInfoDict();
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
  } else if (present->m_transaction_id != paid.m_transaction_id &&
             !(present->m_transaction_id.empty() && present->HasSameDetails(paid))) {
    return;
  }
  TheRecordFiles().purchases.records.Set(paid.m_product_id, paid);
  SaveIapPurchaseInfoDict();
}

void PurchaseRecords::MovePurchasesToLastFailed() {
  if (Purchases().IsEmpty()) return;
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
    Track(kToOperationLog,
          std::string("[IAP_TRACK][OnIapRequireProductListSucc] transaction_id or receipt is null,transaction_id ") +
              kHiddenToken + ",product id:" + record.m_product_id + "receipt:" + kHiddenToken +
              ", project_id: " + std::to_string(record.m_project_id));
    awaiting.Remove(token);
  }
  if (awaiting.Count() < before) SaveAwaitingConfirmIapPurchaseInfoDict();
}

void PurchaseRecords::DeleteSettled(const IapPurchaseInfo& record, bool isCreditedNow) {
  // The awaiting entry goes last: while it is there, the next start finishes what a kill has cut short.
  if (const IapPurchaseInfo* failed = LastFailed().Find(record.m_product_id)) {
    const bool isSpent = failed->m_transaction_id.empty() ? isCreditedNow || failed->HasSameDetails(record)
                                                          : failed->m_transaction_id == record.m_transaction_id;
    if (isSpent) DeleteLastFailedIapPurchaseRecord(record.m_product_id);
  }
  if (TheRecordFiles().lastFailed.records.Remove(record.m_transaction_id)) SaveLastFailedIapPurchaseInfoDict();
  DeleteOpenRecords(record);
}

void PurchaseRecords::PutOff(const IapPurchaseInfo& record) {
  AddLastFailedIapPurchaseInfo(record, true);
  DeleteOpenRecords(record);
}

void PurchaseRecords::ClearRecords() {
  RecordFiles& files = TheRecordFiles();
  files.hasUnwrittenMove = false;
  for (RecordFile* file : {&files.purchases, &files.lastFailed, &files.awaiting}) {
    file->records.Clear();
    file->Save();
  }
}

}  // namespace Services
