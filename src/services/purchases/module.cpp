/*
 * Describes the purchase types to the engine under string names: which fields can be reached, how
 * an object can be made, and which methods can be called. Each Describe fills the type info that
 * it is handed and holds no state of its own; DescribePurchases then names the types to the
 * registry. The strings and the order of constructor arguments are a contract with callers by
 * name, so renaming a C++ member must not change its string. Marks such as ReadOnly, AllowsNil and
 * Defaults apply to the entry just before them, so an entry and its marks must move together.
 */
#include "services/module.h"

#include "engine/values/Fields.h"
#include "services/purchases/IapManager.h"
#include "services/purchases/PayHelper.h"

using Engine::DescribeFields;

// The order of the fields is that of the JSON which OnTrackPurchase gets.
void IapPurchaseInfo::Describe(Engine::TypeInfo<IapPurchaseInfo>& type) {
  using I = IapPurchaseInfo;
  using std::string;
  // A field put into the middle of this list shifts all that follow it in that JSON. As it stands,
  // m_gem_num comes first and m_is_subscript last.
  DescribeFields<&I::m_gem_num, &I::m_store_type, &I::m_store_id, &I::m_project_id, &I::m_extra_json,
                 &I::m_custom_param, &I::m_recharge_type, &I::m_vip_level, &I::m_money, &I::m_amount,
                 &I::m_transaction_id, &I::m_receipt, &I::m_package_name, &I::user_id, &I::m_product_id, &I::m_seq_no,
                 &I::m_time, &I::m_order_id, &I::m_sand_box, &I::m_is_subscript>(type);
  // A record can be made in three ways: from ten values, from another record, or from a
  // JSONObject. The ten types are matched by position, so they must change together with the C++
  // constructor. The second way goes through Copy() instead of the plain copy constructor and
  // hands out a new shared object, which leaves the source record as it was.
  type.Constructor<string, int64_t, int64_t, int32_t, int32_t, int32_t, int32_t, string, int32_t, string>()
      // A copy, with the price that the store names now.
      .Maker<[](const I& record) { return std::make_shared<I>(record.Copy()); }>()
      .Constructor<JSONObject>()
      .Method<&I::ToJSON>("ToJSON")
      .Method<&I::SetTransactionInfo>("SetTransactionInfo");
}

// A transaction can start empty, from a store's PurchaseResult, or from an IapPurchaseInfo.
void IapTransaction::Describe(Engine::TypeInfo<IapTransaction>& type) {
  using T = IapTransaction;
  DescribeFields<&T::m_product_id, &T::m_transaction_id, &T::m_receipt, &T::m_order_id, &T::m_package_name,
                 &T::m_payload, &T::m_transaction_state>(type);
  // ToString is given twice on purpose: Method makes it callable by name, and Text makes it the
  // text form of the object.
  type.Constructor<>()
      .Constructor<const PayService::PurchaseResult&>()
      .Constructor<const IapPurchaseInfo&>()
      .Method<&T::ToString>("ToString")
      .Text<&T::ToString>();
}

// Pairs a transaction with a flag that tells whether it is being handled.
void DelayRechargeInfo::Describe(Engine::TypeInfo<DelayRechargeInfo>& type) {
  using D = DelayRechargeInfo;
  DescribeFields<&D::m_is_handling, &D::m_iap_transaction>(type);
  // The constructor takes the transaction first and the flag second, the reverse of the field list
  // above.
  type.Constructor<IapTransaction, bool>()
      .Method<&D::SetIsHandling>("SetIsHandling")
      .Method<&D::SetIapTransaction>("SetIapTransaction");
}

void ProductInfo::Describe(Engine::TypeInfo<ProductInfo>& type) {
  using P = ProductInfo;
  // The argument is evaluated first, so the empty constructor is described before the four fields
  // are added to the same type.
  DescribeFields<&P::formattedPrice, &P::currencyCode, &P::productIdentifier, &P::price>(type.Constructor<>());
}

// Describes the common part of the purchase helpers. No constructor is given here, so this
// description offers no way to make a helper by itself.
void IIapHelper::Describe(Engine::TypeInfo<IIapHelper>& type) {
  using H = IIapHelper;
  type.Base<Engine::Component>();
  // The debug switches and the request state are plain fields here, so whoever reaches the helper
  // by name can set them without passing through a method.
  DescribeFields<&H::Debug_Ignore_Recorded_Purchase, &H::Debug_Purchase_Succ, &H::Debug_Confirm_Succ,
                 &H::Debug_Confirm_Err_Code, &H::m_product_id_list, &H::m_release_product_id_list,
                 &H::m_debug_product_id_list, &H::LastRequestProductTime, &H::GloableIsRequestingProductList>(type);
  // GetProductList is the one entry that is not bound directly: its lambda wraps the helper's list
  // in an Engine::Array of strings, the form that is handed out. The other entries bind the member
  // functions as they are.
  type.Method<&H::InitHelper>("InitHelper")
      .Method<&H::UnInitHelper>("UnInitHelper")
      .Method<&H::RequestProductList>("RequestProductList")
      .Method<&H::SetFakeProductList>("SetFakeProductList")
      .Method<&H::Purchase>("Purchase")
      .Method<&H::IgnorePendingPurchase>("IgnorePendingPurchase")
      .Method<&H::FinishPendingPurchase>("FinishPendingPurchase")
      .Method<&H::FinishAllPendingPurchases>("FinishAllPendingPurchases")
      .Method<&H::DebugFinishPendingPurchase>("DebugFinishPendingPurchase")
      .Method<&H::IsProductListValid>("IsProductListValid")
      .Method<&H::HasProduct>("HasProduct")
      .Method<&H::GetProductById>("GetProductById")
      .Method<&H::GetProductByGems>("GetProductByGems")
      .Method<&H::GetProductByDays>("GetProductByDays")
      .Method<&H::GetProductFormattedPrice>("GetProductFormattedPrice")
      .Extension<[](const H& helper) { return Engine::Array<std::string>(helper.GetProductList()); }>("GetProductList")
      .Method<&H::HasUnFinishedTransaction>("HasUnFinishedTransaction")
      .Method<&H::IsIniting>("IsIniting")
      .Method<&H::HasInited>("HasInited")
      .Method<&H::HasRegisteredEvent>("HasRegisteredEvent")
      .Method<&H::GetProductPriceByIdForTest>("GetProductPriceByIdForTest");
  // Two of these setters concern the product list and six the course of a purchase: awaiting
  // confirmation, success, failure, cancel, error and timeout. Each has its own slot, so a caller
  // that wants to hear of every end of a purchase must set them separately.
  type.Method<&H::SetIapRequireProductListSuccCallback>("SetIapRequireProductListSuccCallback")
      .Method<&H::SetIapRequireProductListFailCallback>("SetIapRequireProductListFailCallback")
      .Method<&H::SetIapPurchaseAwaitingConfirmCallback>("SetIapPurchaseAwaitingConfirmCallback")
      .Method<&H::SetIapPurchaseSuccCallback>("SetIapPurchaseSuccCallback")
      .Method<&H::SetIapPurchaseFailCallback>("SetIapPurchaseFailCallback")
      .Method<&H::SetIapPurchaseCancelCallback>("SetIapPurchaseCancelCallback")
      .Method<&H::SetIapPurchaseErrorCallback>("SetIapPurchaseErrorCallback")
      .Method<&H::SetIapPurchaseTimeOutCallback>("SetIapPurchaseTimeOutCallback");
}

void PayHelper::Describe(Engine::TypeInfo<PayHelper>& type) {
  // Only what PayHelper adds is listed, since the base entry points to the description of
  // IIapHelper. AllowsNil belongs to OnPurchaseSuccess and to FakePurchase; OnPurchaseFailed
  // between them has no such mark.
  type.Base<IIapHelper>()
      .Method<&PayHelper::OnInitSuccess>("OnInitSuccess")
      .Method<&PayHelper::OnInitFailed>("OnInitFailed")
      .Method<&PayHelper::OnPurchaseSuccess>("OnPurchaseSuccess")
      .AllowsNil()
      .Method<&PayHelper::OnPurchaseFailed>("OnPurchaseFailed")
      .Method<&PayHelper::FakePurchase>("FakePurchase")
      .AllowsNil();
}

namespace PayService {

void StoreProduct::Describe(Engine::TypeInfo<StoreProduct>& type) {
  using P = StoreProduct;
  using std::string;
  // Seven values make a product. The id and the type are marked read-only one by one; the other
  // five fields go through DescribeFields, which carries no such mark here.
  type.Constructor<string, Engine::ProductType, string, string, string, double, string>()
      .Field<&P::productId>("productId")
      .ReadOnly()
      .Field<&P::type>("type")
      .ReadOnly();
  DescribeFields<&P::title, &P::description, &P::price, &P::priceAmountMicros, &P::priceCurrencyCode>(type);
}

// All five fields are read-only, so a result keeps the values that its constructor was given as
// far as callers by name are concerned.
void PurchaseResult::Describe(Engine::TypeInfo<PurchaseResult>& type) {
  using R = PurchaseResult;
  type.Constructor<std::string, std::string, std::string, Engine::DateTime, PurchaseState>();
  type.Field<&R::productId>("productId").ReadOnly();
  // The token can be read here, but it falls under the rule for Track: it must not appear in a
  // line.
  type.Field<&R::purchaseToken>("purchaseToken").ReadOnly();
  type.Field<&R::orderId>("orderId").ReadOnly();
  type.Field<&R::purchaseDate>("purchaseDate").ReadOnly();
  type.Field<&R::purchaseState>("purchaseState").ReadOnly();
  type.Method<&R::ToString>("ToString").Text<&R::ToString>();
}

void Payment::Describe(Engine::TypeInfo<Payment>& type) {
  using P = Payment;
  // The five callbacks are fields, so a caller hears of an outcome by assigning to them.
  DescribeFields<&P::onInitSuccess, &P::onInitFailed, &P::onPurchaseSuccess, &P::onPurchaseFailed, &P::onLogger>(type);
  // The property self gives the address of the shared object, not a copy, so callbacks set through
  // it reach the same Payment. Of the two forms of OnInitializeFailed the one with only a
  // StoreFailure does nothing; otherwise one failed start would be handled twice.
  type.Property<[] { return appStore; }>("appStore")
      .Property<[] { return &self(); }>("self")
      .Method<&P::AddProduct>("AddProduct")
      .Method<&P::Initialize>("Initialize")
      .Method<&P::LaunchPurchase>("LaunchPurchase")
      .Defaults("")
      .Method<&P::ConfirmPurchase>("ConfirmPurchase")
      .Method<&P::RestorePurchases>("RestorePurchases")
      .Method<[] { return Engine::Array<StoreProduct>(GetStoreProducts()); }>("GetStoreProducts")
      .Method<&P::GetProductInfosCount>("GetProductInfosCount")
      .Method<&P::SetFakeProductInfos>("SetFakeProductInfos")
      .Method<&P::Log>("Log")
      .Defaults(nullptr)
      .Method<&P::LogError>("LogError")
      .Defaults(nullptr)
      .Method<&P::OnInitialized>("OnInitialized")
      .Method<&P::OnInitializeFailed>("OnInitializeFailed")
      .Extension<[](P&, Engine::StoreFailure) {}>(
          "OnInitializeFailed")  // the store always follows it with the first form
      .Method<&P::ProcessPurchase>("ProcessPurchase")
      .Method<&P::OnPurchaseFailed>("OnPurchaseFailed")
      .Method<&P::OnPurchaseDeferred>("OnPurchaseDeferred");
}

}  // namespace PayService

// A new purchase type needs its own line here as well as its Describe. IIapHelper stands before
// PayHelper, which names it as its base.
void DescribePurchases(Engine::ClassRegistry& registry) {
  registry.Add<IapManager>();
  registry.Add<IapPurchaseInfo>();
  registry.Add<IapTransaction>();
  registry.Add<DelayRechargeInfo>();
  registry.Add<ProductInfo>();
  registry.Add<IIapHelper>();
  registry.Add<PayHelper>();
  registry.Add<PayService::Payment>();
  registry.Add<PayService::StoreProduct>();
  registry.Add<PayService::PurchaseResult>();
  registry.Add<PayService::PurchaseError>();
}
