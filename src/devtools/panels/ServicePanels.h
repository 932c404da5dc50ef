#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Toggle;
}  // namespace Engine
namespace PayService {
struct PurchaseResult;
struct StoreProduct;
}  // namespace PayService

// Tries the store without the game's purchase flow: lists its products, buys and confirms them, and shows what it
// reports. While it is open it has the callbacks of Payment, and no purchase of the game's goes on
// ("DevTools/StoreTest").
class IAPExample final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<IAPExample>& type);
  IAPExample();

  std::vector<std::string> m_product_id_list;  // those that end with "days" are subscriptions

  void OnCreated() override;
  void OnStart() override;
  void OnDestroyed() override;

 private:
  void OnInitSuccess();
  void OnPurchaseSuccess(const PayService::PurchaseResult& result);
  void AddRow(const PayService::StoreProduct& product);
  void AddToLog(std::string_view text);
  void ClearLog();

  Engine::Ref<Engine::Node> m_rowTemplate, m_rows, m_errorLabel, m_logLabel;
  // On, a successful purchase throws, which shows what the service does when its listener fails.
  Engine::Ref<Engine::Toggle> m_breakToggle;
  std::string m_log;
  std::function<void()> m_giveBack;
};

// A button that hooks the privacy alert's callback; its text tells when somebody has called that. This platform has no
// such alert, so only a script can.
class PrivacyAlertTest final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<PrivacyAlertTest>& type);

  void OnStart() override;
};
