// Whatever happens to the process, the disk or the connection, the player gets what he paid for exactly once.

#include <gmock/gmock.h>

#include "app/tour/Environment.h"
#include "core/clocks/TimerManager.h"
#include "engine/values/Numbers.h"
#include "services/purchases/IapManager.h"
#include "services/purchases/Shop.h"

namespace {

// The tests cast plain integers to this type, so the values must stay consecutive from 0, and None
// must stay first: the random test draws from 1 upwards to get a real trouble.
enum class Trouble {
  None,
  Kill,
  Reload,
  FullDisk,
  CloseBeforeCredit,
  CloseAfterCredit,
  Silence,
  Repeat,
  Refusal,
  PutOff
};
// Has to equal the number of enumerators above. If it is too small, the last troubles are left out
// of both tests without a failure.
constexpr int kTroubles = 10;

// Makes the trouble, and then does the next step, during which a full disk is still full.
void StepAfterTrouble(Shop& shop, Trouble trouble, const std::function<void()>& step) {
  using Mishap = Ledger::Mishap;
  // The step runs inside the call and the function returns, because the other troubles are made
  // before the step and the step must not run twice.
  if (trouble == Trouble::FullDisk) return Shop::WithFullDisk(step);
  if (trouble == Trouble::Kill) shop.Kill();
  if (trouble == Trouble::Reload) shop.Reload();
  if (trouble == Trouble::Repeat) shop.RepeatDeliveries();
  // The ledger holds a mishap until a request meets it. Set before the first step, it strikes only
  // when the server is asked, several steps later.
  if (trouble == Trouble::CloseBeforeCredit) shop.ledger.SpoilNext(Mishap::CloseBeforeCredit);
  if (trouble == Trouble::CloseAfterCredit) shop.ledger.SpoilNext(Mishap::CloseAfterCredit);
  if (trouble == Trouble::Silence) shop.ledger.SpoilNext(Mishap::Silence);
  if (trouble == Trouble::Refusal) shop.ledger.SpoilNext(Mishap::Refusal, 500);
  // 37600 is the refusal that puts a purchase off, while 500 above leads to further attempts in
  // the same run.
  if (trouble == Trouble::PutOff) shop.ledger.SpoilNext(Mishap::Refusal, 37600);
  step();
}

bool IsAllSettled(const Shop& shop) {
  return std::ranges::all_of(shop.sales, [](const Shop::Sale& sale) {
    // An unpaid sale counts as settled, since nothing is owed for it. A paid one needs both the
    // store's confirmation and the removal of its record.
    return !sale.isPaid || (sale.isConfirmed && !IapManager::FindByToken(sale.record.token));
  });
}

// The server's ledger has each token once.
void ExpectEachSaleCredited(Shop& shop) {
  const std::vector<Ledger::Entry> entries = shop.ledger.Entries();
  for (const Shop::Sale& sale : shop.sales) {
    // Works in both directions: a paid sale must be confirmed, and an unpaid one must not be.
    EXPECT_EQ(sale.isConfirmed, sale.isPaid) << sale.record.token;
    const auto entry = std::ranges::find(entries, sale.record.token, &Ledger::Entry::token);
    // A refund may come before the credit, so a missing entry is accepted here. If there is an
    // entry, a refunded sale still has to pass the checks below.
    if (entry == entries.end() && sale.isRefunded) continue;
    ASSERT_NE(entry, entries.end()) << sale.record.token;
    EXPECT_EQ(entry->user, sale.user) << sale.record.token;
    EXPECT_EQ(entry->pid, sale.pid) << sale.record.token;
    // Shop numbers the store ids so that they can be told from the pid: pid 42 has to arrive with
    // 1042. A credit put together from two purchases would show.
    EXPECT_EQ(entry->storeId, sale.pid + 1000) << sale.record.token;
  }
}

// A normal purchase that failed waits for the next start, and a dialog that was left open ends with it.
void MendAndCheck(Shop& shop) {
  shop.RunFor(20);
  // Each round is a restart followed by 20 seconds. The limit of 30 makes a purchase that does not
  // settle fail the checks below instead of looping forever.
  for (int start = 0; start < 30 && (IapManager::IsNormalProcessing() || !IsAllSettled(shop)); ++start) {
    shop.Kill();
    shop.RunFor(20);
  }
  ExpectEachSaleCredited(shop);
  EXPECT_FALSE(IapManager::IsPurchaseProcessing());
  EXPECT_EQ(shop.FileText("iap_record.txt"), "{}");
  EXPECT_EQ(shop.FileText("awaiting_confirm_iap_record.txt"), "{}");
  // Only purchases that were never paid may be remembered.
  EXPECT_THAT(shop.FileText("last_failed_iap_record.txt"), testing::Not(testing::HasSubstr("secret-")));
  EXPECT_EQ(shop.EverythingLogged().find("secret-"), std::string::npos);
}

void ExpectNextPurchasePossible(Shop& shop) {
  const size_t before = shop.sales.size();
  // pid 999 lies above those the tests use before, and exactly one new sale shows that no old
  // record blocks the product.
  shop.Buy("300gems14", 999);
  shop.RunStoreEvents();
  EXPECT_EQ(shop.sales.size(), before + 1);
}

// Goes through all 50 pairs of trouble and step, each with a new Shop, so that one failure cannot
// spill over into the next pair.
TEST(FourRules, HoldForEveryTroubleAfterEveryStep) {
  constexpr int kSteps = 5;
  for (int troubled = 0; troubled < kSteps; ++troubled) {
    for (int trouble = 0; trouble < kTroubles; ++trouble) {
      SCOPED_TRACE("trouble " + std::to_string(trouble) + " before step " + std::to_string(troubled));
      Shop shop;
      shop.RunStoreEvents();
      const std::function<void()> steps[kSteps] = {
          [&] { shop.RunStoreEvents(), shop.Buy("300gems14", 42); },  // the store takes the money
          [&] { shop.RunStoreEvents(); },                             // and tells the game, which asks the server
          [&] { shop.Serve(); },
          [&] { shop.world->Step(); },  // the game sees the answer
          [&] { shop.world->Step(); },
      };
      for (int step = 0; step < kSteps; ++step) {
        // Only the chosen step is troubled; the others run plainly, so a failure can be traced to
        // the pair named in the trace.
        StepAfterTrouble(shop, step == troubled ? static_cast<Trouble>(trouble) : Trouble::None, steps[step]);
      }
      MendAndCheck(shop);
      // With a full disk at the first step the purchase cannot be recorded, so the store is not
      // asked and no sale exists. Its unpaid details may stay in a file, which is why the files
      // need not be empty then.
      const bool wasNeverSold = troubled == 0 && static_cast<Trouble>(trouble) == Trouble::FullDisk;
      EXPECT_EQ(shop.sales.size(), wasNeverSold ? 0u : 1u);
      EXPECT_TRUE(shop.AreFilesEmpty() || wasNeverSold);
      ExpectNextPurchasePossible(shop);
    }
  }
}

// Two players share the device. Payments clear late, are refunded or never made, and dialogs are left open.
struct RandomShop {
  // Every choice in the mix is drawn from this one generator, so the seed in the trace is enough
  // to repeat a failure.
  explicit RandomShop(uint64_t seed) : random(seed) {}

  std::string Product() { return random.Below(0, 2) ? "300gems14" : "100gems14"; }
  void Buy() {
    using enum Shop::Choice;
    // The repeats are weights: of six draws on average three pay, two pay later and one leaves the
    // dialog open.
    constexpr Shop::Choice kChoices[] = {Pay, Pay, Pay, PayLater, PayLater, Leave};
    shop.nextChoice = kChoices[random.Below(0, std::size(kChoices))];
    shop.tellsOfLatePayments = random.Below(0, 2) == 0;
    shop.RunStoreEvents();  // a store tells what is pending before the player gets to buy again
    // A fresh pid for each purchase lets the ledger check notice details that were swapped between
    // two purchases of the same product.
    shop.Buy(Product(), ++pid);
  }
  // The server's clock, by which the game dates its records.
  void SetClock() {
    constexpr int64_t kDay = 24 * 60 * 60 * 1000;
    // One time in three the clock shows 5000 ms, otherwise the base plus 0 to 19 days. It can
    // therefore jump backwards between two records, and the order of purchases must not depend on
    // it.
    TimerManager::SetGameTime(random.Below(0, 3) ? 1'700'000'000'000 + random.Below(0, 20) * kDay : 5000);
  }
  void ChangeAccount() {
    shop.Become(random.Below(0, 2) ? 1001 : 2002);
    random.Below(0, 2) ? shop.Kill() : shop.Reload();
  }
  // Gives null while nothing has been sold; Clear and RefundOne both check for that.
  Shop::Sale* AnySale() { return shop.sales.empty() ? nullptr : &shop.sales[random.Below(0, shop.sales.size())]; }
  void Clear(Shop::Sale* sale) {
    if (!sale || sale->isPaid || sale->isRefunded) return;
    shop.Clear(*sale);
    ++late;
  }
  void RefundOne() {
    if (Shop::Sale* sale = AnySale()) sale->isRefunded = true;
  }

  Engine::Random random;
  Shop shop;
  int64_t pid = 0;
  size_t late = 0;  // payments
};

TEST(FourRules, HoldForRandomMixesOfTwoProducts) {
  size_t sold = 0, late = 0;
  // These three seeds run each time, whatever SEED and RUNS say. With the defaults seeds 1 to 20
  // follow, 23 in all.
  std::vector<uint64_t> seeds = {319, 372, 442};
  const int first = NumberFromEnvironment("SEED", 1), end = first + NumberFromEnvironment("RUNS", 20);
  for (int seed = first; seed < end; ++seed) seeds.push_back(seed);
  for (const uint64_t seed : seeds) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    RandomShop mix(seed);
    Shop& shop = mix.shop;
    const std::function<void()> steps[] = {
        [&] { mix.Buy(); },
        [&] { mix.Buy(); },
        [&] { shop.Buy(mix.Product(), ++mix.pid, true); },
        [&] {
          shop.nextFailure = Engine::PurchaseFailure::UserCancelled;
          // Half the time the store sells although it reports a failure, so the failure alone must
          // not make the game forget the purchase.
          shop.sellsAllTheSame = mix.random.Below(0, 2) == 0;
        },
        [&] { mix.SetClock(); },
        [&] { mix.Clear(mix.AnySale()); },
        [&] { mix.RefundOne(); },
        [&] { mix.ChangeAccount(); },
        [&] { shop.RunStoreEvent(); },
        [&] { shop.Serve(); },
        [&] { shop.world->Step(); },
        [&] { shop.world->StepFor(4, 1); },
        [&] { shop.RunFor(2); },
    };
    for (int turn = 0; turn < 150; ++turn) {
      // About one turn in three has a trouble.
      const int trouble = mix.random.Below(0, 3) == 0 ? mix.random.Below(1, kTroubles) : 0;
      StepAfterTrouble(shop, static_cast<Trouble>(trouble), steps[mix.random.Below(0, std::size(steps))]);
    }
    // From here on the store works normally again and open payments are cleared, so that whatever
    // remains unsettled is the game's doing. These late payments count towards the total below.
    shop.nextFailure.reset();
    shop.sellsAllTheSame = false;
    shop.nextChoice = Shop::Choice::Pay;
    for (Shop::Sale& sale : shop.sales) mix.Clear(&sale);
    MendAndCheck(shop);
    sold += shop.sales.size();
    late += mix.late;
    ExpectNextPurchasePossible(shop);
  }
  // Without these lower bounds a mix that hardly sells would pass, as there would be nothing to
  // check. The sums run over all seeds, so a small RUNS may not reach them.
  EXPECT_GT(sold, 60u);
  EXPECT_GT(late, 10u);
}

}  // namespace
