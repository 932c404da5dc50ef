/*
 * Connects two test panels to the store and to the privacy alert. At start the store panel keeps
 * the Payment callbacks it finds, puts its own in their place, adds its product ids and
 * initializes the store. A reported success adds a row for each store product, and the buttons of
 * a row launch and confirm its purchase. Purchase results find their row by the product id, which
 * is also the name of the row's node. When the panel is destroyed, the kept callbacks go back.
 */
#include "devtools/panels/ServicePanels.h"

#include <memory>
#include <tuple>

#include "core/scene/NodeWork.h"
#include "devtools/Controls.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/content/Instantiate.h"
#include "engine/controls/Toggle.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Error.h"
#include "services/consent/PrivacyAlert.h"
#include "services/purchases/Payment.h"

using DevTools::AddClickListener;
using DevTools::SetLabel;
using Engine::Node;
using PayService::Payment;

namespace {

// Sets the width from the row count, with one spacing for each row and the margins once. Three
// rows of width 200 with spacing 10 and paddings of 5 and 5 give (200 + 10) * 3 + 10 = 640.
// Without a layout group, spacing and margins count as 0.
void WidenToRows(Node& container, const Node& row) {
  if (!container.Rect() || !row.Rect()) return;
  const auto* layout = container.Get<Engine::LayoutGroup>();
  const float spacing = layout ? layout->Spacing().x : 0;
  const float margins = layout ? layout->Padding().x + layout->Padding().z : 0;
  container.Rect()->SetWidth((row.Rect()->Size().x + spacing) * static_cast<float>(container.ChildCount()) + margins);
}

}  // namespace

IAPExample::IAPExample() {
  // Each number becomes an id such as "100gems10".
  for (const int gems : {100,  200,  300,  500,  700,  800,  1000, 1300, 1500, 2000, 2500, 3000, 3500,
                         4000, 4500, 5000, 5500, 6000, 6500, 7000, 7500, 8000, 8500, 9000, 9500, 10000}) {
    m_product_id_list.push_back(std::to_string(gems) + "gems10");
  }
}

void IAPExample::OnCreated() {
  Node& scene = GetNode();
  m_rowTemplate = scene.Find("Canvas/itemsView/Viewport/Item");
  m_rows = scene.Find("Canvas/itemsView/Viewport/Content");
  m_errorLabel = scene.Find("Canvas/errorInfo");
  m_logLabel = scene.Find("Canvas/logView/Viewport/Content");
  // The template stays hidden; AddRow activates each copy that it makes.
  SetActiveSelf(m_rowTemplate, false);
  AddClickListener(scene.Find("Canvas/cleanBtn"), {this, &IAPExample::ClearLog});
  if (const Node* toggle = scene.Find("Canvas/breakToggle")) m_breakToggle = toggle->Get<Engine::Toggle>();
  if (m_breakToggle) m_breakToggle->SetOn(false);
}

void IAPExample::OnStart() {
  const auto initFailed = [this] {
    SetLabel(m_errorLabel, "Init Failed, AppStore=" + Engine::NameOf(Payment::appStore));
  };
  const auto purchased = [this](std::string, std::shared_ptr<PayService::PurchaseResult> result) {
    if (result) OnPurchaseSuccess(*result);
  };
  const auto purchaseFailed = [this](std::string, PayService::PurchaseError error) {
    AddToLog("Purchase Failed, Error=" + Engine::NameOf(error) + "\n");
  };
  // Kept as a value of its own, so that the closure below can later tell whether Payment still
  // holds this panel's callback.
  const Engine::Callback<void()> own = {this, &IAPExample::OnInitSuccess};
  // The tuple copies the current callbacks, so it must be built before the assignments below
  // replace them.
  m_giveBack = [own, replaced = std::tuple(Payment::onInitSuccess, Payment::onInitFailed, Payment::onPurchaseSuccess,
                                           Payment::onPurchaseFailed, Payment::onLogger)] {
    if (!(Payment::onInitSuccess == own)) return;  // a new session has set its own
    std::tie(Payment::onInitSuccess, Payment::onInitFailed, Payment::onPurchaseSuccess, Payment::onPurchaseFailed,
             Payment::onLogger) = replaced;
  };
  // All five callbacks are in place before Initialize is called, so that none of its reports goes
  // to the previous listener.
  Payment::onInitSuccess = own;
  Payment::onInitFailed = {this, initFailed};
  Payment::onPurchaseSuccess = {this, purchased};
  Payment::onPurchaseFailed = {this, purchaseFailed};
  Payment::onLogger = {this, [this](std::string line) { AddToLog(line + "\n"); }};

  for (const std::string& id : m_product_id_list) {
    Payment::AddProduct(id, id.ends_with("days") ? Engine::ProductType::Subscription : Engine::ProductType::Consumable);
  }
  Payment::Initialize();
}

void IAPExample::OnDestroyed() {
  // Empty if OnStart has not run, in which case there is nothing to put back.
  if (m_giveBack) m_giveBack();
}

void IAPExample::OnInitSuccess() {
  SetLabel(m_errorLabel, "Init Success, AppStore=" + Engine::NameOf(Payment::appStore));
  for (const PayService::StoreProduct& product : Payment::GetStoreProducts()) AddRow(product);
}

void IAPExample::AddRow(const PayService::StoreProduct& product) {
  const std::string& id = product.productId;
  // Each further Payment::Initialize reports its success again.
  if (!m_rowTemplate || !m_rows || m_rows->Find(id)) return;
  Node& row = *Engine::Instantiate(*m_rowTemplate, m_rows);
  // The name is the key for the duplicate check above and for the lookup in OnPurchaseSuccess.
  row.SetName(id);
  row.SetLocalScale(Engine::Vector3::One);
  row.SetLocalRotation({});
  row.SetActive(true);
  // Comes after the copy has been attached, because the child count must include the new row.
  WidenToRows(*m_rows, row);

  SetLabel(row.Find("id"), "ID:" + id + " | " + Engine::NameOf(product.type));
  SetLabel(row.Find("title"), product.title);
  SetLabel(row.Find("desc"), product.description);
  SetLabel(row.Find("price"), product.price + "  " + product.priceCurrencyCode);
  // The handler holds its own copy of the id, since `product` is only borrowed for this call.
  AddClickListener(row.Find("purchase"), [id] { Payment::LaunchPurchase(id); });
  const Engine::Ref<Node> confirm = row.Find("confirm");
  SetActiveSelf(confirm, false);
  // The button hides only when the confirmation succeeds, so a refused one can be tried again.
  AddClickListener(confirm, [id, confirm] {
    if (Payment::ConfirmPurchase(id)) SetActiveSelf(confirm, false);
  });
}

void IAPExample::OnPurchaseSuccess(const PayService::PurchaseResult& result) {
  // Throws before anything else happens, so the log and the row stay as they were.
  if (m_breakToggle && m_breakToggle->IsOn()) throw Engine::Cancelled("The store test's break toggle is on.");
  AddToLog("OnPurchaseSuccess(" + Engine::NameOf(result.purchaseState) + ")\n");
  Node* row = m_rows && !result.productId.empty() ? m_rows->Find(result.productId) : nullptr;
  if (!row) return AddToLog("Not Found " + result.productId + " Item\n");
  // Any state other than Purchased hides the button again.
  SetActiveSelf(row->Find("confirm"), result.purchaseState == PayService::PurchaseState::Purchased);
}

void IAPExample::AddToLog(std::string_view text) {
  // Appends first and then shows the whole log, as the label is set to a full text each time.
  SetLabel(m_logLabel, m_log += text);
}

void IAPExample::ClearLog() {
  // The text is emptied along with the label, or the next AddToLog would bring the old lines back.
  m_log.clear();
  SetLabel(m_logLabel, m_log);
}

void PrivacyAlertTest::OnStart() {
  const auto showClicked = [this](std::string) { SetLabel(GetNode().Find("Button/Text"), "已点击"); };
  // The click only installs the callback; the label is looked up and changed when that callback
  // runs.
  AddClickListener(GetNode().Find("Button"), {this, [this, showClicked] {
                                                PrivacyAlert::onClickButton = {this, showClicked};
                                              }});
}
