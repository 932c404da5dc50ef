#pragma once

#include <deque>
#include <optional>

#include "engine/phone/Store.h"
#include "server/Ledger.h"
#include "services/ServiceWorld.h"

// A game that sells, between a store and a server that outlive it. Both act only when the test lets them, and the store
// checks the rules that it can see: it sells only what is on disk with its mark, and confirms only what the server has
// settled.
class Shop {
 public:
  struct Sale {
    Engine::PurchaseRecord record;
    int64_t pid;   // that the player asked for
    int32_t user;  // who asked
    bool isPaid = true, isRefunded = false, isConfirmed = false;
    int32_t delivery = 0;  // the number of the last one
  };
  // What the player does in the store's dialog.
  enum class Choice { Pay, PayLater, Leave };

  Shop() { Start(); }

  // ---- The game ----
  void Kill(int64_t secondsAway = 1);  // and starts it again, with nothing but its files
  void Reload();
  void Become(int32_t user);  // after a reload or a new start, as in the game
  // The store id is the pid + 1000. Returns the error code right after the call.
  int32_t Buy(const std::string& product, int64_t pid, bool isRetry = false);

  // ---- The store ----
  bool RunStoreEvent();  // the oldest that waits; false when there is none
  void RunStoreEvents();
  void Deliver(Sale& sale);
  void RepeatDeliveries();  // of all that are paid and not confirmed
  Sale& Sell(const std::string& product, int64_t pid, const std::string& mark = "");  // without the game's knowledge
  void Clear(Sale& sale);                                                             // a late payment

  // ---- The server ----
  int32_t Serve();  // answers the recharges that wait, and tells how many

  // Time passes and everybody answers.
  void RunFor(double seconds);
  // While `work` runs no file can be written.
  static void WithFullDisk(const std::function<void()>& work);
  std::string FileText(const char* name) const;  // deciphered; "{}" when it is absent
  bool AreFilesEmpty() const;
  std::string EverythingLogged() const { return m_loggedBefore + world->EverythingLogged(); }

  TemporaryFolder data;
  std::optional<ServiceWorld> world;
  Ledger ledger;
  std::deque<Sale> sales;
  std::vector<std::string> requests;  // "COMMAND PARAMETERS"
  std::vector<std::string> messages;  // to the scripts
  std::optional<Engine::PurchaseFailure> nextFailure;
  bool sellsAllTheSame = false;  // after the next failure
  Choice nextChoice = Choice::Pay;
  bool tellsOfLatePayments = false;  // when they are ordered
  bool checksRules = true;

 private:
  void Start();
  void SetUpStore();
  void OnPurchase(const std::string& product, const std::string& mark);
  void OnConfirm(const std::string& product);
  ServerAnswer Answer(const JSONObject& parameters);

  std::vector<Engine::StoreProduct> m_products;
  std::deque<std::function<void()>> m_events;
  int64_t m_askedPid = 0;
  int64_t m_time = 1'700'000'000'000;  // the server's and the store's, when the game last started
  int32_t m_user = 1001;
  int32_t m_deliveries = 0;
  std::string m_loggedBefore;
};
