/*
 * Registers the members of IapManager with the engine's type information, so that scripts can
 * reach them by name. Describe hands one TypeInfo to four helpers in turn, and each adds its share
 * of entries in a chain of calls. An entry pairs the address of a C++ member with the text that
 * scripts use for it. Nothing is bought, loaded or sent here; the code only fills the table it is
 * given.
 */
#include "engine/values/TypeInfo.h"
#include "net/protocol/NetReq.h"
#include "services/purchases/IapManager.h"

namespace {

using IapType = Engine::TypeInfo<IapManager>;
using Iap = IapManager;

// The member's address is a template argument, so renaming or removing a member stops the build at
// its entry. The text beside it isn't checked against anything: a misspelt one compiles, and the
// scripts no longer find the member. An overloaded member, or one name in two of the base classes,
// would be ambiguous here and would not compile either.
void DescribeFlowMembers(IapType& type) {
  type.State<&Iap::m_iap_helper>("m_iap_helper")
      .Method<&Iap::Init>("Init")
      .Method<&Iap::UnInit>("UnInit")
      .Method<&Iap::AsyncInit>("AsyncInit")
      .Method<&Iap::SyncInit>("SyncInit")
      .Method<&Iap::AsyncPurchase>("AsyncPurchase")
      .Method<&Iap::SyncPurchase>("SyncPurchase")
      .Method<&Iap::ClearAllPendingPurchases>("ClearAllPendingPurchases")
      .Method<&Iap::GetLastErrorCode>("GetLastErrorCode")
      .Method<&Iap::GetFailedErrorCode>("GetFailedErrorCode")
      .Method<&Iap::IsPurchaseProcessing>("IsPurchaseProcessing")
      .Method<&Iap::IsNormalProcessing>("IsNormalProcessing")
      .Method<&Iap::IsIniting>("IsIniting")
      .Method<&Iap::IsProductListValid>("IsProductListValid")
      .Method<&Iap::HasProduct>("HasProduct")
      .Method<&Iap::GetProductById>("GetProductById")
      .Method<&Iap::GetProductByGems>("GetProductByGems")
      .Method<&Iap::GetProductByDays>("GetProductByDays")
      .Method<&Iap::GetProductFormattedPrice>("GetProductFormattedPrice")
      // The ids of all products.
      .Method<[] { return Engine::Array<std::string>(Iap::GetProductList()); }>("GetProductList");
  // This second chain adds to the same type, which is held by reference, so where the list is
  // split makes no difference. Besides calls that begin something, it lists the handlers for the
  // store's answers, so their names and parameters are part of what scripts see and can't be
  // changed for C++ callers alone.
  type.Method<&Iap::CheckPurchasePreCondition>("CheckPurchasePreCondition")
      .Method<&Iap::PurchaseProcess>("PurchaseProcess")
      .Method<&Iap::SetNormalPurchasing>("SetNormalPurchasing")
      .Method<&Iap::ResetNormalPurchasing>("ResetNormalPurchasing")
      .Method<&Iap::DelayRequestProductList>("DelayRequestProductList")
      .Method<&Iap::OnIapRequireProductListSucc>("OnIapRequireProductListSucc")
      .Method<&Iap::OnIapRequireProductListFail>("OnIapRequireProductListFail")
      .Method<&Iap::CheckOnIapPurchaseAwaitingConfirm>("CheckOnIapPurchaseAwaitingConfirm")
      .Method<&Iap::OnIapPurchaseAwaitingConfirm>("OnIapPurchaseAwaitingConfirm")
      .Method<&Iap::OnIapPurchaseSucc>("OnIapPurchaseSucc")
      .Method<&Iap::OnIapPurchaseFail>("OnIapPurchaseFail")
      .Method<&Iap::OnIapPurchaseCancel>("OnIapPurchaseCancel")
      .Method<&Iap::OnIapPurchaseError>("OnIapPurchaseError");
}

// Scripts read the tables as copies: a change behind the files' back would break their rules.
void DescribeRecordMembers(IapType& type) {
  // The texts of the three tables differ from the C++ names: scripts that read
  // m_iap_purchase_info_record_dict get Purchases. Look for the text as well as the member when
  // you trace a use. The three tables have matching sets of entries: the table, its path, and
  // calls to load, save, print as JSON, add to and delete from it. A change to one set usually has
  // to be made in the other two.
  type.Property<&Iap::Purchases>("m_iap_purchase_info_record_dict")
      .Property<&Iap::LastFailed>("m_last_failed_iap_purchase_info_record_dict")
      .Property<&Iap::AwaitingConfirm>("m_awaiting_confirm_iap_purchase_info_record_dict")
      .Property<&Iap::LocalDataPath>("LocalDataPath")
      .Property<&Iap::LastFailedDataPath>("LastFailedDataPath")
      .Property<&Iap::AwaitingConfirmDataPath>("AwaitingConfirmDataPath")
      .Method<&Iap::LoadIapPurchaseRecords>("LoadIapPurchaseRecords")
      .Method<&Iap::LoadLastFailedIapPurchaseRecords>("LoadLastFailedIapPurchaseRecords")
      .Method<&Iap::LoadAwaitConfirmIapPurchaseRecords>("LoadAwaitConfirmIapPurchaseRecords")
      .Method<&Iap::SaveIapPurchaseInfoDict>("SaveIapPurchaseInfoDict")
      .Method<&Iap::SaveLastFailedIapPurchaseInfoDict>("SaveLastFailedIapPurchaseInfoDict")
      .Method<&Iap::SaveAwaitingConfirmIapPurchaseInfoDict>("SaveAwaitingConfirmIapPurchaseInfoDict")
      .Method<&Iap::GetRecordedPurchaseInfoJson>("GetRecordedPurchaseInfoJson")
      .Method<&Iap::GetLastFailedRecordedPurchaseInfoJson>("GetLastFailedRecordedPurchaseInfoJson")
      .Method<&Iap::GetAwaitingConfirmRecordedPurchaseInfoJson>("GetAwaitingConfirmRecordedPurchaseInfoJson")
      .Method<&Iap::IsIapTransactionInvalid>("IsIapTransactionInvalid")
      .Method<&Iap::SaveIapPurchaseInfo>("SaveIapPurchaseInfo")
      .Method<&Iap::AddLastFailedIapPurchaseInfo>("AddLastFailedIapPurchaseInfo")
      .Method<&Iap::CheckAndAddAwaitingConfirmIapPurchaseInfo>("CheckAndAddAwaitingConfirmIapPurchaseInfo")
      .Method<&Iap::DeleteIapPurchaseRecord>("DeleteIapPurchaseRecord")
      .Method<&Iap::DeleteLastFailedIapPurchaseRecord>("DeleteLastFailedIapPurchaseRecord")
      .Method<&Iap::DeleteAwaitingConfirmIapPurchaseRecord>("DeleteAwaitingConfirmIapPurchaseRecord");
}

void DescribeRechargeMembers(IapType& type) {
  // Here too, two texts are not the C++ names: m_delay_recharge_product_dict stands for
  // DelayedRecharges and m_is_requesting_recharge for IsRequestingRecharge. Renaming the C++
  // member is harmless to scripts as long as the text stays.
  type.State<&Iap::OnTrackPurchase>("OnTrackPurchase")
      .Property<&Iap::DelayedRecharges>("m_delay_recharge_product_dict")
      .Property<&Iap::IsRequestingRecharge>("m_is_requesting_recharge")
      .Method<&Iap::GemRecharge>("GemRecharge")
      .Method<&Iap::OnSvrPurchaseSucc>("OnSvrPurchaseSucc")
      .Method<&Iap::OnSvrPurchaseFail>("OnSvrPurchaseFail")
      .Method<&Iap::GetGemRechargeRequest>("GetGemRechargeRequest")
      .Method<&Iap::GetOpGemRechargeRequest>("GetOpGemRechargeRequest")
      .Method<&Iap::FillReqParam>("FillReqParam")
      .Method<&Iap::CheckDelayRecharge>("CheckDelayRecharge")
      .Method<&Iap::CheckAndDeleteDelayRecharge>("CheckAndDeleteDelayRecharge")
      .Method<&Iap::CheckAndSetDelayRechargeFail>("CheckAndSetDelayRechargeFail");
}

void DescribeCatalogueMembers(IapType& type) {
  // C++ code shares these rules with the scripts. A new IapPurchaseInfo takes its gems from
  // GetGemByProductId and its subscription flag from IsSubScriptProduct, and PayHelper finds
  // products through RealGemToProductGems and GetEnvProductIdDays. A changed result therefore
  // reaches stored records and product searches too.
  type.Method<&Iap::IsSubScriptProduct>("IsSubScriptProduct")
      .Method<&Iap::IsPreregisterProduct>("IsPreregisterProduct")
      .Method<&Iap::GetEnvProductIdDays>("GetEnvProductIdDays")
      .Method<&Iap::GetEnvProductId>("GetEnvProductId")
      .Method<&Iap::GetGemByProductId>("GetGemByProductId")
      .Method<&Iap::ProductGemToRealGems>("ProductGemToRealGems")
      .Method<&Iap::RealGemToProductGems>("RealGemToProductGems")
      .Method<&Iap::GetPriceByProductId>("GetPriceByProductId");
}

}  // namespace

// The helpers use no text twice, so the order of the four calls doesn't decide which member a name
// means. Keep new texts distinct across all four.
void IapManager::Describe(Engine::TypeInfo<IapManager>& type) {
  DescribeFlowMembers(type);
  DescribeRecordMembers(type);
  DescribeRechargeMembers(type);
  DescribeCatalogueMembers(type);
}
